/** The paths of `app/config`, which the bridge shares, and the migration of an old single-wallet directory. */
import * as fs from "node:fs";
import { dirname, join } from "node:path";
import { cleanGlobalCfg, fillWalletCfg, getGlobalCfg } from "#app/config/index.ts";
import { getLegacyWalletDb, isLegacyWalletWaiting, LEGACY_WALLET_NAME } from "#app/config/legacyLayout.ts";
import { daemonNetwork, getWalletPath, getWalletsDirectoryPath, vaviduridConf } from "#app/config/paths.ts";
import { writeDaemonConf } from "#app/config/walletDaemonConf.ts";
import type { WalletConfig } from "#app/constants/config.ts";

export * from "#app/config/civaraCache.ts";
export * from "#app/config/paths.ts";

/**
 * Copies a network's old wallet, if there is one, into the folder of wallets. The old files stay. A failed migration is
 * logged and retried at the next start.
 */
export const checkAndInitWalletCfg = (testnet: boolean, logError: (text: string) => void = console.error): void => {
  if (!isLegacyWalletWaiting(testnet)) return;
  try {
    copyLegacyWallet(testnet);
    // the settings of the other network's wallet are still needed
    if (!isLegacyWalletWaiting(!testnet)) cleanGlobalCfg(getGlobalCfg());
  } catch (error) {
    logError(`error moving the ${daemonNetwork(testnet)} wallet into the wallets directory: ${error}`);
  }
};

/**
 * An existing directory means that the wallet was migrated, so it is created under a temporary name and renamed last. That name must
 * not lie among the wallets, since somebody could give it to one.
 */
const copyLegacyWallet = (testnet: boolean): void => {
  const target = getWalletPath(testnet, LEGACY_WALLET_NAME);
  const unfinished = join(getWalletsDirectoryPath(), `${daemonNetwork(testnet)}.moving`);
  const database = join(unfinished, daemonNetwork(testnet), "wallet.db");
  fs.rmSync(unfinished, { recursive: true, force: true });
  try {
    for (const directory of [dirname(target), dirname(database)]) fs.mkdirSync(directory, { recursive: true });
    fs.copyFileSync(getLegacyWalletDb(testnet), database);
    // the old version kept the wallet's settings in the application's own file
    fillWalletCfg(unfinished, getGlobalCfg().values as Partial<WalletConfig>);
    writeDaemonConf(vaviduridConf(unfinished), testnet, target);
    fs.renameSync(unfinished, target);
  } finally {
    fs.rmSync(unfinished, { recursive: true, force: true });
  }
};
