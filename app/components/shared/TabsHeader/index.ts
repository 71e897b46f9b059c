export { TabsHeader } from "./TabsHeader.tsx";
