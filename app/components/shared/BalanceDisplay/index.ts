export { BalanceDisplay as default } from "./BalanceDisplay.tsx";
