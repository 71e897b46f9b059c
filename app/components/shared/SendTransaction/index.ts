export { type SendOutputRowProps, SendTransaction as default, type SendTransactionProps } from "./SendTransaction.tsx";
export { baseOutput, type SendOutput } from "./sendForm.tsx";
