export { SecurityTab } from "./SecurityTab.tsx";
