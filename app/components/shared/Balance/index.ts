export { Balance, type BalanceProps } from "./Balance.tsx";
export { useBalance } from "./useBalance.ts";
