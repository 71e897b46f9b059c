export { AdvancedStartupBody } from "./AdvancedStartupBody.tsx";
