/**
 * The work behind the channels of wallets and programs: decides what is started, stopped, listed and removed, and logs
 * what fails. Whoever registers the channels adds the window and the page. A failure that is thrown here reaches the
 * bridge as an error value.
 */
import { existsSync, mkdirSync, readdirSync, rmSync, statSync } from "node:fs";
import { rm, stat } from "node:fs/promises";
import path from "node:path";
import { getWalletCfg, initWalletCfg } from "#app/config/index.ts";
import { checkNoLegacyWalletConfig, newWalletConfigCreation, repairDaemonConf } from "#app/config/walletDaemonConf.ts";
import type {
  AvailableWallet,
  ChannelBackupInfo,
  DaemonRpcCredentials,
  LaunchedDaemon,
  LNDaemonCredentials,
  PageEvents,
  Recipient,
  StartDaemonParams,
  WalletStartResult,
} from "#app/constants/channels.ts";
import {
  DISPLAY_WALLET_GRADIENT,
  IS_WATCH_ONLY,
  LAST_ACCESS,
  LEDGER,
  LN_WALLET_EXISTS,
  MIXED_ACCOUNT_CFG,
  TREZOR,
  type WalletConfig,
} from "#app/constants/config.ts";
import { MAINNET, MAX_LOG_LENGTH, TESTNET } from "#app/constants/quelmont.ts";
import { readFileBackward } from "#app/helpers/files.ts";
import {
  callDEX,
  closeDex,
  closeTAVW,
  closeTrezord,
  closeVAVA,
  closeZerira,
  createDexWallet,
  GetDexPID,
  GetTavwPID,
  GetTrezordPID,
  getLastVavaAppdata,
  isVaviduridFor,
  launchDex,
  launchTrezord,
  launchVAVA,
  launchVAVIdurid,
  launchZERIra,
  needsUdevRules,
  setVavaRpcCredentials,
  vava,
  vavidurid,
  type WalletLaunch,
  zerira,
} from "./launch.ts";
import { getLogFileName, log } from "./logging.ts";
import { daemonNetwork, getWalletDb, getWalletPath, getWalletsDirectoryPathNetwork } from "./paths.ts";

const failure = (prefix: string) => (error: unknown) => {
  log("error", `${prefix}: ${error}`);
  throw error;
};

// Wallet directories

/** A wallet's name becomes a path: it must be the name of one directory, and no way out of it. */
const isWalletName = (name: string) => name !== "" && name !== "." && name !== ".." && path.basename(name) === name;

const isDirectory = (name: string) => statSync(name, { throwIfNoEntry: false })?.isDirectory() ?? false;

const readWalletConfig = (testnet: boolean, walletName: string): Partial<WalletConfig> => {
  try {
    return getWalletCfg(testnet, walletName).values;
  } catch (error) {
    // One wallet that can't be read must not hide the others.
    log("error", `error reading the configuration of a wallet: ${error}`);
    return {};
  }
};

export const getAvailableWallets = (network: string): AvailableWallet[] => {
  const testnet = network !== MAINNET;
  const directory = getWalletsDirectoryPathNetwork(testnet);
  return readdirSync(directory)
    .filter((name) => isDirectory(path.join(directory, name)))
    .map((wallet) => {
      const config = readWalletConfig(testnet, wallet);
      return {
        network,
        wallet,
        finished: existsSync(getWalletDb(testnet, wallet)),
        lastAccess: config[LAST_ACCESS],
        isWatchingOnly: config[IS_WATCH_ONLY],
        isTrezor: config[TREZOR],
        isLedger: config[LEDGER],
        isPrivacy: config[MIXED_ACCOUNT_CFG],
        isLN: config[LN_WALLET_EXISTS],
        displayWalletGradient: config[DISPLAY_WALLET_GRADIENT],
      };
    });
};

/** Makes the directory of a new wallet. One that is there without a database is left as it is, ready to be used. */
export const createWallet = (testnet: boolean, walletName: string): boolean => {
  if (!isWalletName(walletName) || existsSync(getWalletDb(testnet, walletName))) return false;
  const directory = getWalletPath(testnet, walletName);
  if (isDirectory(directory)) return true;
  let created: string | undefined;
  try {
    created = mkdirSync(directory, { recursive: true });
    initWalletCfg(testnet, walletName);
    newWalletConfigCreation(testnet, walletName);
    return true;
  } catch (error) {
    log("error", `error creating wallet: ${error}`);
    if (created) rmSync(created, { recursive: true, force: true });
    return false;
  }
};

/** False when there was nothing to remove. */
const removeDirectory = async (directory: string): Promise<boolean> => {
  if (!existsSync(directory)) return false;
  await rm(directory, { recursive: true, force: true, maxRetries: 30 });
  return true;
};

export const removeWallet = async (testnet: boolean, walletName: string): Promise<boolean | undefined> => {
  if (!walletName) return undefined;
  if (!isWalletName(walletName)) return false;
  try {
    // Its daemon would write to the directory until it is gone.
    if (isVaviduridFor(testnet, walletName)) closeTAVW();
    await vavidurid.stopped();
    return await removeDirectory(getWalletPath(testnet, walletName));
  } catch (error) {
    log("error", `error removing wallet: ${error}`);
    return false;
  }
};

let watchingOnlyWallet: boolean | undefined;

export const setWatchingOnlyWallet = (isWatchingOnly: boolean): void => {
  watchingOnlyWallet = isWatchingOnly;
};
export const getWatchingOnlyWallet = (): boolean | undefined => watchingOnlyWallet;

// The full node

let vavaIsRemote = false;

// The node's data is about to be deleted, so an end by force loses nothing.
const deletePatienceMs = 10_000;

const endNode = async () => {
  const force = setTimeout(() => vava.kill(), deletePatienceMs);
  closeVAVA();
  await vava.stopped();
  clearTimeout(force);
};

/** Deletes the node's chain data: in the given directory, else in the one that the node was last launched with. */
export const deleteDaemon = async (appdata: string | null | undefined, testnet: boolean): Promise<boolean> => {
  const target = path.join(appdata || getLastVavaAppdata(), "data", daemonNetwork(testnet));
  try {
    await endNode();
    if (existsSync(target)) log("info", `removing ${target}`);
    await removeDirectory(target);
    return true;
  } catch (error) {
    log("error", `error deleting daemon data: ${error}`);
    return false;
  }
};

/** Launches the node, or takes the credentials of one that runs elsewhere; after that no node is launched any more. */
export const startDaemon = async (
  params: StartDaemonParams,
  testnet: boolean,
  page: Recipient<PageEvents>,
): Promise<LaunchedDaemon | DaemonRpcCredentials | undefined> => {
  if (vavaIsRemote) {
    log("info", "Skipping restart of daemon as it is connected as remote");
    return undefined;
  }
  if (params.rpcCreds) {
    setVavaRpcCredentials(params.rpcCreds);
    vavaIsRemote = true;
    log("info", "vava is connected as remote");
    return params.rpcCreds;
  }
  return launchVAVA(page, testnet, params.appdata).catch(failure("error launching tavd"));
};

export const stopDaemon = (): boolean => closeVAVA();

// The wallet daemon

/** Starts the wallet's daemon, or answers with it when it runs; the daemon of another wallet is stopped first. */
export const startWallet = async (launch: WalletLaunch): Promise<WalletStartResult> => {
  const { testnet, walletName, rpc } = launch;
  const prepare = () => {
    initWalletCfg(testnet, walletName);
    repairDaemonConf(testnet, walletName);
    const needsListener = Boolean(rpc.rpcUser && rpc.rpcPass && rpc.rpcListen && rpc.rpcCert);
    checkNoLegacyWalletConfig(testnet, walletName, needsListener);
  };
  try {
    if (!isWalletName(walletName)) throw new Error("This is no name of a wallet");
    const pid = GetTavwPID();
    if (pid && isVaviduridFor(testnet, walletName)) log("info", `vavidurid already started ${pid}`);
    return await launchVAVIdurid(launch, prepare);
  } catch (error) {
    return failure("error launching tavwallet")(error);
  }
};

export const stopWallet = (): boolean => closeTAVW();

// The Lightning daemon

export const startZerira = (...args: Parameters<typeof launchZERIra>): Promise<LNDaemonCredentials> =>
  launchZERIra(...args).catch(failure("error launching tavlnd"));

export const stopZerira = (): boolean => closeZerira();

export const removeZerira = async (walletName: string, testnet: boolean): Promise<boolean> => {
  if (!isWalletName(walletName)) return false;
  try {
    await zerira.stopped();
    return await removeDirectory(path.join(getWalletPath(testnet, walletName), "zerira"));
  } catch (error) {
    log("error", `error removing tavlnd dir: ${error}`);
    return false;
  }
};

export const lnScbInfo = async (walletPath: string, testnet: boolean): Promise<ChannelBackupInfo> => {
  const network = testnet ? TESTNET : MAINNET;
  const channelBackupPath = path.join(walletPath, "zerira", "data", "chain", "tavrel", network, "channel.backup");
  return { channelBackupPath, channelBackupMTime: (await stat(channelBackupPath)).mtime };
};

// The hardware-wallet bridge

export const needUdevRules = (): { needs: boolean } => ({ needs: needsUdevRules() });

export const startTrezord = async (): Promise<{ wasRunning: true } | string> => {
  const pid = GetTrezordPID();
  if (pid) {
    log("info", `Skipping restart of trezord-go as it is already running ${pid}`);
    return { wasRunning: true };
  }
  return launchTrezord().catch(failure("error launching trezord-go"));
};

export const stopTrezord = (): boolean => closeTrezord();

// The exchange

export const startDex = (walletPath: string, testnet: boolean, locale: string): Promise<string> => {
  return launchDex(walletPath, testnet, locale).catch(failure("error launching dex"));
};

export const stopDex = (): Promise<true> => closeDex();

/** A call of the exchange: false while it does not run. Arguments are never logged. */
const exchangeCall =
  <Args extends unknown[]>(skipped: string, failed: string, call: (...args: Args) => Promise<unknown>) =>
  async (...args: Args): Promise<unknown> => {
    if (!GetDexPID()) {
      log("info", `Skipping ${skipped} since dex is not runnning`);
      return false;
    }
    return call(...args).catch(failure(`error ${failed}`));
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
export const setWalletPasswordDex = exchangeCall(
  "setting wallet password",
  "set wallet password dex",
  (assetID: number, pass: string, appPass: string) => callDEX("SetWalletPassword", { pass, appPass, assetID }),
);
export const userDex = exchangeCall("user request", "user dex", () => callDEX("User", {}));

// Log files

const readLog = (file: string): Promise<string | null> =>
  new Promise((resolve) => {
    readFileBackward(file, MAX_LOG_LENGTH, (error, tail) => {
      if (error) log("error", `Error reading log: ${error}`);
      resolve(tail ? tail.toString() : null);
    });
  });

/** The end of the application's own log, or null when it can't be read. */
export const getQuelmontLogs = (): Promise<string | null> => readLog(getLogFileName());

export const getDexLogs = (walletPath: string): Promise<string | null> =>
  readLog(path.join(walletPath, "tradec", "logs", "tradec.log"));
