export { BalanceTab } from "./BalanceTab/BalanceTab.tsx";
export { TicketsTab } from "./TicketsTab/TicketsTab.tsx";
export { TransactionsTab } from "./TransactionsTab/TransactionsTab.tsx";
