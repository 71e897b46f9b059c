export { TicketHeads } from "./TicketHeads.tsx";
export { TxHistory as default } from "./TxHistory.tsx";
