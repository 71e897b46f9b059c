export { WalletError } from "./WalletError.tsx";
