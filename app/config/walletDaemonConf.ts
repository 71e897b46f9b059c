/** The wallet daemon's configuration file, one in each wallet's directory. */
import * as fs from "node:fs";
import { readRegularFile, replaceFile } from "#app/helpers/files.ts";
import { changeIni, formatIni, type IniSection, parseIni } from "#app/helpers/ini.ts";
import { getWalletPath, vaviduridConf } from "./paths.ts";

const SECTION = "Application Options";
const NO_LEGACY_RPC = "nolegacyrpc";

/** Creates the configuration file for a new wallet's daemon. */
export const newWalletConfigCreation = (testnet: boolean, walletName: string): void => {
  const directory = getWalletPath(testnet, walletName);
  writeDaemonConf(vaviduridConf(directory), testnet, directory);
};

/** `appdata` is the wallet's directory at the time when the daemon reads this. */
export const writeDaemonConf = (
  file: string,
  testnet: boolean,
  appdata: string,
  userEntries: IniSection["entries"] = [],
): void => {
  const entries: IniSection["entries"] = [
    ["tlscurve", "P-256"],
    // the wallet is opened through the daemon's loader service
    ["noinitialload", "1"],
    ["onetimetlskey", "1"],
    ["grpclisten", "127.0.0.1:0"],
    ["appdata", appdata],
    ["testnet", testnet ? "1" : "0"],
    [NO_LEGACY_RPC, "1"],
    ...userEntries,
  ];
  replaceFile(file, formatIni([{ name: SECTION, entries }]));
};

/** The user can pass any other option with `--extrawalletargs`. */
const USER_OPTIONS = ["proxy"];

/**
 * Writes the file anew, since the wallet's directory may have been moved, or come from somebody else: other options could
 * open the wallet to the network, or name any file for the daemon to overwrite.
 */
export const repairDaemonConf = (testnet: boolean, walletName: string): void => {
  const directory = getWalletPath(testnet, walletName);
  const file = vaviduridConf(directory);
  const sections = fs.existsSync(file) ? parseIni(readRegularFile(file).toString()) : [];
  const userEntries = sections.flatMap(({ entries }) => entries).filter(([key]) => USER_OPTIONS.includes(key));
  writeDaemonConf(file, testnet, directory, userEntries);
};

/**
 * Opens the daemon's JSON-RPC port for the exchange client, and closes it for every other wallet. The client's
 * credentials are stored here, because every user of the machine can read the arguments of a program.
 */
export const checkNoLegacyWalletConfig = (
  testnet: boolean,
  walletName: string,
  needsListener: boolean,
  credentials: { username?: string; password?: string } = {},
): void => {
  const file = vaviduridConf(getWalletPath(testnet, walletName));
  try {
    const text = readRegularFile(file).toString();
    const changes = needsListener ? { [NO_LEGACY_RPC]: undefined, ...credentials } : { [NO_LEGACY_RPC]: "1" };
    const changed = changeIni(text, SECTION, changes);
    if (changed !== text) replaceFile(file, changed, 0o600);
  } catch (error) {
    console.log(error);
  }
};
