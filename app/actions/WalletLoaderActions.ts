/** A wallet in its daemon: created, opened, synchronised and closed. Each file tells its own part. */
export { setAutoWalletLaunching } from "./settings/savedSettings.ts";
export * from "./wallet/walletClosing.ts";
export * from "./wallet/walletCreation.ts";
export * from "./wallet/walletLoader.ts";
export * from "./wallet/walletOpening.ts";
export * from "./wallet/walletSync.ts";
