export { TxHistory as default } from "./TxHistory.tsx";
