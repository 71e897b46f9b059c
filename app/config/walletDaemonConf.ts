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

/** Settings that every wallet's daemon needs. */
const neededEntries = (testnet: boolean, appdata: string): IniSection["entries"] => [
  ["tlscurve", "P-256"],
  // the wallet is opened through the daemon's loader service
  ["noinitialload", "1"],
  ["onetimetlskey", "1"],
  ["grpclisten", "127.0.0.1:0"],
  ["appdata", appdata],
  ["testnet", testnet ? "1" : "0"],
];

/** `appdata` is the wallet's directory at the time when the daemon reads this. */
export const writeDaemonConf = (file: string, testnet: boolean, appdata: string): void => {
  const entries: IniSection["entries"] = [...neededEntries(testnet, appdata), [NO_LEGACY_RPC, "1"]];
  replaceFile(file, formatIni([{ name: SECTION, entries }]));
};

/**
 * Updates the wallet's directory in the file, which may have been moved: with a wrong one the daemon finds no wallet,
 * and offers to create one. A missing or empty file is created again; otherwise missing keys are added and the user's
 * own lines kept.
 */
export const repairDaemonConf = (testnet: boolean, walletName: string): void => {
  const directory = getWalletPath(testnet, walletName);
  const file = vaviduridConf(directory);
  const text = fs.existsSync(file) ? readRegularFile(file).toString() : "";
  if (!text.trim()) {
    newWalletConfigCreation(testnet, walletName);
    return;
  }
  const options = parseIni(text).find(({ name }) => name === SECTION)?.entries ?? [];
  const storedValue = (wanted: string) => options.find(([key]) => key === wanted)?.[1];
  const changes = neededEntries(testnet, directory).filter(
    ([key, value]) => storedValue(key) === undefined || (key === "appdata" && storedValue(key) !== value),
  );
  if (changes.length > 0) replaceFile(file, changeIni(text, SECTION, Object.fromEntries(changes)));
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
