/** The wallet daemon's configuration file, one in each wallet's directory. */
import * as fs from "node:fs";
import { replaceFile } from "#app/helpers/files.ts";
import { formatIni, type IniSection, parseIni } from "#app/helpers/ini.ts";
import { getWalletPath, vaviduridConf } from "./paths.ts";

const SECTION = "Application Options";
const NO_LEGACY_RPC = "nolegacyrpc";

/** Writes the wallet daemon's configuration file of a new wallet. */
export const newWalletConfigCreation = (testnet: boolean, walletName: string): void => {
  const directory = getWalletPath(testnet, walletName);
  writeDaemonConf(vaviduridConf(directory), testnet, directory);
};

/** What every wallet's daemon needs. */
const neededEntries = (testnet: boolean, appdata: string): IniSection["entries"] => [
  ["tlscurve", "P-256"],
  // the wallet is opened through the daemon's loader service
  ["noinitialload", "1"],
  ["onetimetlskey", "1"],
  ["grpclisten", "127.0.0.1:0"],
  ["appdata", appdata],
  ["testnet", testnet ? "1" : "0"],
];

/** `appdata` is where the wallet will lie when the daemon reads this. */
export const writeDaemonConf = (file: string, testnet: boolean, appdata: string): void => {
  const entries: IniSection["entries"] = [...neededEntries(testnet, appdata), [NO_LEGACY_RPC, "1"]];
  replaceFile(file, formatIni([{ name: SECTION, entries }]));
};

/**
 * Leads the daemon to the wallet's directory, wherever that lies by now: with another one it finds no wallet, and
 * offers to create one. A file that is missing or was cut off is written anew.
 */
export const repairDaemonConf = (testnet: boolean, walletName: string): void => {
  const directory = getWalletPath(testnet, walletName);
  const file = vaviduridConf(directory);
  const sections = fs.existsSync(file) ? parseIni(fs.readFileSync(file, "utf8")) : [];
  const options = sections.find(({ name }) => name === SECTION)?.entries ?? [];
  const isWhole = neededEntries(testnet, directory).every(([needed]) => options.some(([key]) => key === needed));
  const appdata = options.find(([key]) => key === "appdata");
  if (!isWhole || !appdata) {
    newWalletConfigCreation(testnet, walletName);
  } else if (appdata[1] !== directory) {
    appdata[1] = directory;
    replaceFile(file, formatIni(sections));
  }
};

/** Turns the daemon's JSON-RPC listener on for the exchange client, and off for everyone else. */
export const checkNoLegacyWalletConfig = (testnet: boolean, walletName: string, needsListener: boolean): void => {
  const file = vaviduridConf(getWalletPath(testnet, walletName));
  try {
    const sections = parseIni(fs.readFileSync(file, "utf8"));
    const options = sections.find(({ name }) => name === SECTION);
    if (options) {
      options.entries = options.entries.filter(([key, value]) => key !== NO_LEGACY_RPC || (needsListener && !value));
      if (!needsListener) options.entries.push([NO_LEGACY_RPC, "1"]);
    }
    replaceFile(file, formatIni(sections));
  } catch (error) {
    console.log(error);
  }
};
