export { StakingTabWarning } from "./StakingTabWarning.tsx";
