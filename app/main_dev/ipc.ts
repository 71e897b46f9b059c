/**
 * The work behind the channels of wallets and programs: decides what is started, stopped, listed and removed, and logs
 * what fails. `pageServices.ts` registers the channels and adds the window and the page. An error that is thrown here
 * reaches the bridge as an error value.
 *
 * Each feature has a module of its own, which is re-exported here.
 */
export * from "./dexControl.ts";
export * from "./lnControl.ts";
export * from "./logFiles.ts";
export * from "./nodeControl.ts";
export * from "./trezordControl.ts";
export * from "./walletControl.ts";
export {
  createWallet,
  getAvailableWallets,
  removeUnfinishedWallet,
  removeWallet,
  stopWalletPrograms,
} from "./walletDirectories.ts";
