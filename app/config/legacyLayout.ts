/** Paths of an older version, which had one wallet per network directly below the application data directory. */
import { existsSync } from "node:fs";
import { join } from "node:path";
import { daemonNetwork, getAppDataDirectory, getWalletPath } from "./paths.ts";

/** The name of such a wallet after its migration. */
export const LEGACY_WALLET_NAME = "default-wallet";

export const getLegacyWalletDb = (testnet: boolean): string =>
  join(getAppDataDirectory(), daemonNetwork(testnet), "wallet.db");

export const isLegacyWalletWaiting = (testnet: boolean): boolean =>
  existsSync(getLegacyWalletDb(testnet)) && !existsSync(getWalletPath(testnet, LEGACY_WALLET_NAME));
