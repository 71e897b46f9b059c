/** The exchange: a library in the main process that runs the client and a local web page. */
import type { Socket } from "node:net";
import path from "node:path";
import type { CreateWalletDexArgs } from "#app/constants/channels.ts";
import { COIN_ASSET } from "#app/constants/tavrel.ts";
import { hasReason } from "#app/helpers/errors.ts";
import { callDEX } from "./libtradec.ts";
import { connectToOwnProgram, requireLocalPort } from "./localPort.ts";
import { log, logError } from "./logging.ts";
import { getSitePath } from "./paths.ts";
import { getProgramOptions } from "./programOptions.ts";
import { refuseIfClosing } from "./supervise.ts";

/** The address of the exchange's page, without a scheme. */
export const DEX_LOCALPAGE = "127.0.0.1:5760";

const mainnetNumber = 0;
const testnetNumber = 1;
const BITCOIN_ASSET = 0;

type Exchange = { target: string; isStarted: boolean; started: Promise<string>; stopped?: Promise<true> };

let exchange: Exchange | undefined;

/** True while the exchange runs, otherwise null. */
export const GetDexPID = (): true | null => (exchange?.isStarted && !exchange.stopped ? true : null);

/** True from the start until the library has shut down. */
export const isDexOpen = (): boolean => exchange !== undefined;

/** Whether the library was asked to shut down and has not finished yet. */
export const isDexClosing = (): boolean => exchange?.stopped !== undefined;

const startExchange = async (walletPath: string, testnet: boolean, lang: string): Promise<string> => {
  const directory = path.join(walletPath, "tradec");
  const logPath = path.join(directory, "logs");
  await callDEX("startCore", {
    dbPath: path.join(directory, "dex.db"),
    net: testnet ? testnetNumber : mainnetNumber,
    logLevel: 1,
    logPath,
    logFilename: path.join(logPath, "tradec.log"),
    lang,
  });
  try {
    const sitedir = getSitePath(getProgramOptions().customBinPath);
    await callDEX("startServer", { sitedir, webaddr: DEX_LOCALPAGE, lang });
  } catch (error) {
    // Only logged, so that the caller receives the first error.
    await callDEX("shutdown", {}).catch((shutdownError) => logError("error closing dex", shutdownError));
    throw error;
  }
  return DEX_LOCALPAGE;
};

/**
 * Starts the exchange for a wallet and returns the address of its page. Shuts down the exchange of another wallet
 * first.
 */
export const launchDex = async (walletPath: string, testnet: boolean, lang: string): Promise<string> => {
  const target = JSON.stringify([path.resolve(walletPath), testnet]);
  while (exchange) {
    if (exchange.target === target && !exchange.stopped) {
      if (exchange.isStarted) log("info", "Skipping restart of DEX as it is already running true");
      return exchange.started;
    }
    await closeDex();
  }
  refuseIfClosing("The exchange");
  const own: Exchange = { target, isStarted: false, started: startExchange(walletPath, testnet, lang) };
  exchange = own;
  try {
    const address = await own.started;
    own.isStarted = true;
    return address;
  } catch (error) {
    exchange = undefined;
    throw error;
  }
};

/** Connects to the exchange's page. */
export const connectToExchange = async (): Promise<Socket> => {
  const connection = await connectToOwnProgram(Number(DEX_LOCALPAGE.split(":")[1]));
  // checked only now, since another program can take the port as soon as the exchange stops
  if (GetDexPID()) return connection;
  connection.destroy();
  throw new Error("The exchange is not running");
};

let closeWindow = (): void => {};

/** Sets what happens before the exchange stops. */
export const beforeExchangeStops = (close: () => void): void => {
  closeWindow = close;
};

const stopExchange = async (own: Exchange): Promise<true> => {
  const hasStarted = await own.started.then(
    () => true,
    () => false,
  );
  if (hasStarted) {
    try {
      closeWindow();
      await callDEX("shutdown", {});
    } catch (error) {
      own.stopped = undefined;
      throw error;
    }
  }
  exchange = undefined;
  return true;
};

/** Shuts the exchange down, also while it is starting. `isDexOpen` returns true until that is done. */
export const closeDex = async (): Promise<true> => {
  log("info", `closing dex ${GetDexPID()}`);
  if (!exchange) return true;
  exchange.stopped ??= stopExchange(exchange);
  return exchange.stopped;
};

type AssetConfig = Record<string, string>;

const getAssetConfig = (...[assetID, , , , account, rpcUser, rpcPass, rpcListen, rpcCert]: CreateWalletDexArgs) => {
  if (assetID === COIN_ASSET) {
    return { account, rpccert: rpcCert, username: rpcUser, password: rpcPass, rpclisten: rpcListen } as AssetConfig;
  }
  if (assetID !== BITCOIN_ASSET) throw new Error(`error: unsupported asset for DEX ${assetID}`);
  const [rpcbind, rpcport] = rpcListen.split(":");
  if (rpcport === undefined) throw new Error("error: rpclisten malformed for btc");
  return { walletname: account, rpcuser: rpcUser, rpcpassword: rpcPass, rpcbind, rpcport } as AssetConfig;
};

/** Registers a wallet with the exchange, or updates its settings there. */
export const createDexWallet = async (...args: CreateWalletDexArgs): Promise<unknown> => {
  const [assetID, type, pass, appPass, , , , rpcListen] = args;
  const config = getAssetConfig(...args);
  requireLocalPort(rpcListen);
  try {
    return await callDEX("CreateWallet", { pass: pass || null, appPass, config, assetID, type });
  } catch (error) {
    if (!hasReason(error, "EXCHANGE_WALLET_EXISTS")) throw error;
    const newPass = assetID === COIN_ASSET ? pass : "";
    return callDEX("UpdateWallet", { pass: newPass, appPass, config, assetID, type });
  }
};
