export { ConnectivitySettingsTab } from "./ConnectivitySettingsTab.tsx";
