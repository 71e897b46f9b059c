/** The charts of the wallet's statistics. */
export { BalanceChart } from "./BalanceChart.tsx";
export { StakeRewardsChart } from "./StakeRewardsChart.tsx";
export { TicketChart } from "./TicketChart.tsx";
export { TransactionChart } from "./TransactionChart.tsx";
export { VoteTimeChart } from "./VoteTimeChart.tsx";
