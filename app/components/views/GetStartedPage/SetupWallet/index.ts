export { SetupWallet } from "./SetupWallet.tsx";
