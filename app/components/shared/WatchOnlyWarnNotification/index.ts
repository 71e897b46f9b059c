export { WatchOnlyWarnNotification } from "./WatchOnlyWarnNotification.tsx";
