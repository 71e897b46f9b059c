export { ShowWarning } from "./ShowWarning.tsx";
