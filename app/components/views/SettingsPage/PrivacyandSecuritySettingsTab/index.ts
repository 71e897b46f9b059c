export { PrivacyandSecuritySettingsTab } from "./PrivacyandSecuritySettingsTab.tsx";
export { PrivacySettings } from "./PrivacySettings/PrivacySettings.tsx";
