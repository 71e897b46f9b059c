export { LogsTab } from "./LogsTab.tsx";
