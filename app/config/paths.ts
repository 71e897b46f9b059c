/**
 * All paths: the application's data, its wallets, the daemons' files and the programs. No function here caches anything
 * or checks whether the path exists.
 */
import { homedir } from "node:os";
import { basename, join, resolve } from "node:path";
import { MAINNET, TESTNET } from "#app/constants/quelmont.ts";

type PlatformPaths = { windows: string; mac: string; other: string };

/** The local network uses another home, so that the user's own wallets are not touched. */
const home = (): string => process.env.QUELMONT_HOME || homedir();

const inHome = ({ windows, mac, other }: PlatformPaths): string => {
  if (process.platform === "win32") return join(home(), "AppData", "Local", windows);
  if (process.platform === "darwin") return join(home(), "Library", "Application Support", mac);
  return join(home(), other);
};

export const getAppDataDirectory = (): string =>
  inHome({ windows: "Quelmont", mac: "quelmont", other: ".config/quelmont" });

export const getGlobalCfgPath = (): string => resolve(getAppDataDirectory(), "config.json");

export const getWalletsDirectoryPath = (): string => join(getAppDataDirectory(), "wallets");

export const getWalletsDirectoryPathNetwork = (testnet: boolean): string =>
  join(getWalletsDirectoryPath(), testnet ? TESTNET : MAINNET);

/** The longest name of a directory on all usual systems. */
const MAX_NAME_BYTES = 255;

/**
 * A wallet's name is used as a directory name, so it must not contain a path. Nor half an emoji, which would be written as another
 * character: the directory would have two names.
 */
export const isWalletName = (name: string): boolean =>
  typeof name === "string" &&
  !["", ".", ".."].includes(name) &&
  !/[\\/\0\p{Surrogate}]/u.test(name) &&
  Buffer.byteLength(name) <= MAX_NAME_BYTES;

/** Without a name: the directory of all wallets of the network. */
export const getWalletPath = (testnet: boolean, walletName = ""): string => {
  if (walletName !== "" && !isWalletName(walletName)) throw new Error("This is no name of a wallet");
  return join(getWalletsDirectoryPathNetwork(testnet), walletName);
};

export const isWalletPath = (testnet: boolean, path: string): boolean => {
  const name = basename(path);
  return isWalletName(name) && path === getWalletPath(testnet, name);
};

/** The daemons use another directory name for the test network's data. */
export const daemonNetwork = (testnet: boolean): string => (testnet ? "testnet3" : MAINNET);

export const getWalletDb = (testnet: boolean, walletName: string): string =>
  join(getWalletPath(testnet, walletName), daemonNetwork(testnet), "wallet.db");

export const vavaCfg = (directory: string): string => resolve(directory, "vava.conf");

export const vaviduridConf = (directory: string): string => resolve(directory, "vavidurid.conf");

export const getVavaPath = (): string => inHome({ windows: "Vava", mac: "vava", other: ".vava" });

export const getVavaRpcCert = (directory?: string): string => resolve(directory || getVavaPath(), "rpc.cert");

// Set by Electron; undefined in plain Node.
const resourcesPath = (): string =>
  (process as NodeJS.Process & { resourcesPath?: string }).resourcesPath ?? process.cwd();

const programsPath = (customBinPath?: string): string => customBinPath || join(resourcesPath(), "bin");

export const getExecutablePath = (program: string, customBinPath?: string): string =>
  join(programsPath(customBinPath), process.platform === "win32" ? `${program}.exe` : program);

/** The exchange client's web files. */
export const getSitePath = (customBinPath?: string): string => join(programsPath(customBinPath), "site");

export const getCertsPath = (customPath?: string): string => customPath || join(resourcesPath(), "certs");

export const getDirectoryLogs = (directory: string): string => join(directory, "logs");
