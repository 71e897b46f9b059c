/** Starts and stops the exchange library, and calls it. */
import { existsSync } from "node:fs";
import { basename } from "node:path";
import { callDEX, closeDex, createDexWallet, GetDexPID, launchDex } from "./launch.ts";
import { log, logAndThrow } from "./logging.ts";
import { getWalletDb } from "./paths.ts";
import { requireWalletPath } from "./walletDirectories.ts";

/**
 * The database path is built anew from the network and the last part of `walletPath`, and must
 * exist before the library is started for that directory.
 */
export const startDex = async (walletPath: string, testnet: boolean, locale: string): Promise<string> => {
  requireWalletPath(testnet, walletPath);
  // cancelling the creation of a wallet deletes its directory without a question
  if (!existsSync(getWalletDb(testnet, basename(walletPath)))) throw new Error(`${walletPath} contains no wallet`);
  return launchDex(walletPath, testnet, locale).catch(logAndThrow("error launching dex"));
};

/**
 * Has no check for a running exchange, unlike the calls below: `GetDexPID` is still null during a
 * start, and a stop must work then too.
 */
export const stopDex = (): Promise<true> => closeDex();

/** Calls the exchange library; returns false while it is not running. Arguments are never logged. */
const exchangeCall =
  <Args extends unknown[]>(skipped: string, failed: string, call: (...args: Args) => Promise<unknown>) =>
  async (...args: Args): Promise<unknown> => {
    // Also null while the exchange starts or shuts down, so calls at those times are skipped as
    // well. The caller can't always tell this false from an answer: `IsInitialized` gives false
    // for a new wallet, too.
    if (!GetDexPID()) {
      log("info", `Skipping ${skipped} since dex is not runnning`);
      return false;
    }
    // Only rejections are caught here, so `call` must return a promise even when it fails early,
    // as the async `createDexWallet` does for an unsupported asset.
    return call(...args).catch(logAndThrow(`error ${failed}`));
  };

export const checkInitDex = exchangeCall("check of init", "checking init dex", () => callDEX("IsInitialized", {}));
export const initDex = exchangeCall("init", "init dex", (pass: string, seed?: string | null) =>
  callDEX("Init", { pass, seed }),
);
export const loginDex = exchangeCall("login", "login dex", (pass: string) => callDEX("Login", { pass }));
export const exportSeed = exchangeCall("export seed", "export seed dex", (pass: string) =>
  callDEX("ExportSeed", { pass }),
);
export const logoutDex = exchangeCall("logout", "logout dex", () => callDEX("Logout", {}));
export const createWalletDex = exchangeCall("create wallet", "create wallet dex", createDexWallet);
/**
 * Both passwords are plain strings, so the compiler won't notice if a caller swaps them.
 */
export const setWalletPasswordDex = exchangeCall(
  "setting wallet password",
  "set wallet password dex",
  (assetID: number, pass: string, appPass: string) => callDEX("SetWalletPassword", { pass, appPass, assetID }),
);
export const userDex = exchangeCall("user request", "user dex", () => callDEX("User", {}));
