export { HistoryTab, HistoryTab as default, HistoryTabHeader } from "./HistoryTab.tsx";
