export { PurchaseTab } from "./PurchaseTab.tsx";
