export { StatisticsTab } from "./StatisticsTab.tsx";
