/**
 * The work behind the channels of wallets and programs: decides what is started, stopped, listed and removed, and logs
 * what fails. `pageServices.ts` registers the channels and adds the window and the page. A failure that is thrown here
 * reaches the bridge as an error value.
 *
 * A feature's work lies in a module of its own, which is exported from here.
 */
export * from "./dexControl.ts";
export * from "./lnControl.ts";
export * from "./logFiles.ts";
export * from "./nodeControl.ts";
export * from "./trezordControl.ts";
export * from "./walletControl.ts";
export { createWallet, getAvailableWallets, removeUnfinishedWallet, removeWallet } from "./walletDirectories.ts";
