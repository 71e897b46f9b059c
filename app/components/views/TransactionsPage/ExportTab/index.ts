export { ExportTab, ExportTab as default, ExportTabHeader } from "./ExportTab.tsx";
