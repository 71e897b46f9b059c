export { LNInvoiceStatus } from "./LNInvoiceStatus.tsx";
