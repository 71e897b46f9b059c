export { useApp } from "./useApp.ts";
export { useWallet } from "./useWallet.ts";
