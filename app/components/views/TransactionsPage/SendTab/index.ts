export { SendTab, SendTabHeader } from "./SendTab.tsx";
