/*
 * Types the page's DEX calls, mostly from the channels of the main process: a channel's changed
 * arguments or result change the member here too, and an unknown channel name does not compile.
 */
import type { CreateWalletDexArgs, DexReply } from "#app/constants/channels.ts";
import type { Invoked } from "./common.ts";

export type DexBridge = {
  start: Invoked<"start-dex">;
  stop: Invoked<"stop-dex">;
  checkInit: Invoked<"check-init-dex">;
  init: Invoked<"init-dex">;
  login: Invoked<"login-dex">;
  logout: Invoked<"logout-dex">;
  exportSeed: Invoked<"export-seed-dex">;
  createWallet: (...args: CreateWalletDexArgs) => Promise<DexReply>;
  user: Invoked<"user-dex">;
  launchWindow: Invoked<"launch-dex-window">;
  setWalletPassword: Invoked<"set-wallet-password-dex">;
};
