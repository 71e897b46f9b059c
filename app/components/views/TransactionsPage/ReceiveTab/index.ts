export { ReceiveTab, ReceiveTabHeader } from "./ReceiveTab.tsx";
