export { GovernanceNotification as default } from "./GovernanceNotification.tsx";
