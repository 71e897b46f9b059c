export { LNChannelStatus } from "./LNChannelStatus.tsx";
