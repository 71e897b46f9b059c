export { TransactionPage, TransactionPage as default } from "./TransactionPage.tsx";
