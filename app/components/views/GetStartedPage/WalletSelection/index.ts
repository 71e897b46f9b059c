export { WalletSelectionBody, type WalletSelectionProps } from "./WalletSelectionBody.tsx";
