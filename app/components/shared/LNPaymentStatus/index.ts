export { LNPaymentStatus } from "./LNPaymentStatus.tsx";
