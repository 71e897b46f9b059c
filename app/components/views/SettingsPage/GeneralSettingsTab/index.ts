export { GeneralSettingsTab } from "./GeneralSettingsTab.tsx";
