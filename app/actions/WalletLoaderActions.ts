/** Re-exports the commands that create, open, synchronise and close a wallet in its daemon. */
export { setAutoWalletLaunching } from "./settings/savedSettings.ts";
export * from "./wallet/walletClosing.ts";
export * from "./wallet/walletCreation.ts";
export * from "./wallet/walletLoader.ts";
export * from "./wallet/walletOpening.ts";
export * from "./wallet/walletSync.ts";
