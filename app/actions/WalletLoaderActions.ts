/** A wallet in its daemon: created, opened, synchronised and closed. Each file tells its own part. */
export { setAutoWalletLaunching } from "./SettingsActions.ts";
export * from "./walletClosing.ts";
export * from "./walletCreation.ts";
export * from "./walletLoader.ts";
export * from "./walletOpening.ts";
export * from "./walletSync.ts";
