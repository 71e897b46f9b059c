import type { MainProcess } from "./mainProcess.ts";
import type { DexBridge } from "./surface/dex.ts";

/** The exchange library runs in the main process: every function here invokes a channel. */
export const dexCalls = ({ invocable }: MainProcess): DexBridge => ({
  start: invocable("start-dex"),
  stop: invocable("stop-dex"),
  checkInit: invocable("check-init-dex"),
  init: invocable("init-dex"),
  login: invocable("login-dex"),
  logout: invocable("logout-dex"),
  exportSeed: invocable("export-seed-dex"),
  createWallet: invocable("create-wallet-dex"),
  user: invocable("user-dex"),
  launchWindow: invocable("launch-dex-window"),
  setWalletPassword: invocable("set-wallet-password-dex"),
});
