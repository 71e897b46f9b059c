export { PreCreateWallet } from "./PreCreateWallet.tsx";
