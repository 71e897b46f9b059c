/** The wallet daemon `vavidurid`, and the messages in which it sends its port and the client's certificate. */

import { existsSync } from "node:fs";
import parseWords from "string-argv";
import { getWalletCfg } from "#app/config/index.ts";
import type { PageEvents, Recipient, WalletRpcSettings, WalletStartResult } from "#app/constants/channels.ts";
import { DISABLE_COIN_TYPE_UPGRADES, GAP_LIMIT, MAX_GAP_LIMIT, WALLET_INITIAL_VALUE } from "#app/constants/config.ts";
import { MAINNET, TESTNET } from "#app/constants/quelmont.ts";
import { required } from "#app/helpers/required.ts";
import type { Child, Exit } from "./child.ts";
import { createMessageReader } from "./daemonIpc.ts";
import { isInUse } from "./localPort.ts";
import { AddToPrivacyLog, AddToVaviduridLog, ClearVaviduridLogs, log, logError } from "./logging.ts";
import { getWalletPath, vaviduridConf } from "./paths.ts";
import { findExecutable, getProgramOptions } from "./programOptions.ts";
import { createMessagePipe } from "./programPipes.ts";
import { getProxyArgs } from "./proxySettings.ts";
import { sendToPage, type WalletWindow } from "./recipients.ts";
import { type Run, supervise, type Work } from "./supervise.ts";

/** The parameters for starting the wallet daemon. */
export type WalletLaunch = {
  mainWindow: WalletWindow;
  /** In advanced mode the daemon's exit is not reported. */
  daemonIsAdvanced: boolean;
  testnet: boolean;
  walletName: string;
  rpc: WalletRpcSettings;
  /** The stored setting is used when this is absent or 0. */
  gapLimit?: number | null;
  disableCoinTypeUpgrades?: boolean | null;
  isMixing?: boolean | null;
};

const timeoutMs = 20_000;

export const vavidurid = supervise<WalletStartResult>("tavwallet");

export const GetTavwPID = (): number | undefined => vavidurid.getPid();
export const GetTavwPort = (): string | undefined => vavidurid.getAnswer()?.port;

let clientIdentity: Uint8Array | undefined;

export const setVaviduridGrpcKeyCert = (keyCert: Uint8Array): void => {
  if (!(keyCert instanceof Uint8Array)) {
    // the value is not logged, because it may contain the private key
    log("error", "Error getting grpc key and cert from tavwallet, grpc key and cert value: ");
  }
  clientIdentity = keyCert;
};

/** The client certificate with its private key, as issued by the running daemon. */
export const getVaviduridGrpcKeyCert = (): Uint8Array | undefined => clientIdentity;

/** Masks passphrases in the user's additional arguments for the log. */
const withoutSecrets = (words: string[]) =>
  words.map((word, index) => {
    const [option, ...value] = word.split("=");
    if (/pass/i.test(option) && value.length > 0) return `${option}=***`;
    const before = words[index - 1] ?? "";
    return /^-.*pass[^=]*$/i.test(before) && !word.startsWith("-") ? "***" : word;
  });

/** The port at the end of an address, after the last colon. */
const parsePort = (address: string) => /.:(\d+)$/.exec(address)?.[1];

/**
 * Reads the daemon's messages. Without them nobody can connect to the daemon, so it is stopped and can be started
 * again.
 */
const listen = (child: Child, messages: NodeJS.ReadableStream, { succeed, fail }: Run<WalletStartResult>) => {
  const giveUp = (error: Error) => {
    fail(error);
    child.stop();
  };
  const read = createMessageReader((name, payload) => {
    if (name === "issuedclientcertificate") {
      log("info", "wallet grpc cert registered");
      // copied, because the payload is a view of a larger buffer
      setVaviduridGrpcKeyCert(new Uint8Array(payload));
    }
    if (name === "grpclistener") {
      const port = parsePort(payload.toString());
      if (port) {
        log("info", `wallet grpc running on port ${port}`);
        succeed({ pid: required(child.pid, "process id"), port });
      } else {
        log("error", `GRPC port not found on IPC channel to tavwallet: ${payload}`);
        giveUp(new Error("vavidurid gRPC port not found"));
      }
    }
  });
  let isReadable = true;
  messages.on("data", (chunk: Buffer) => {
    if (!isReadable) return;
    try {
      read(chunk);
    } catch (error) {
      // The position of the next frame is unknown from here on.
      isReadable = false;
      logError("Error reading the messages of tavwallet", error);
      giveUp(error as Error);
    }
  });
  messages.on("error", (error) => logError("Error reading the messages of tavwallet", error));
};

/** The arguments that may be logged. Those of the JSON-RPC server are appended later. */
const getArgs = ({ testnet, walletName, gapLimit, disableCoinTypeUpgrades, isMixing }: WalletLaunch) => {
  const configFile = vaviduridConf(getWalletPath(testnet, walletName));
  const stored = getWalletCfg(testnet, walletName);
  const storedGapLimit = stored.get(GAP_LIMIT, WALLET_INITIAL_VALUE[GAP_LIMIT]);
  const keepsCoinType = disableCoinTypeUpgrades || stored.get(DISABLE_COIN_TYPE_UPGRADES);
  return [
    existsSync(configFile) ? `--configfile=${configFile}` : "",
    ...(keepsCoinType ? ["--disablecointypeupgrades"] : []),
    `--gaplimit=${Math.min(gapLimit || storedGapLimit, MAX_GAP_LIMIT)}`,
    "--issueclientcert",
    ...getProxyArgs(),
    ...(isMixing ? ["--mixing", "--mixchange"] : []),
  ];
};

/** The user name and the password are in the daemon's configuration file, where other users can't read them. */
const getRpcArgs = ({ rpcListen, rpcCert }: WalletRpcSettings) => [
  ...(rpcListen ? [`--rpclisten=${rpcListen}`] : []),
  ...(rpcCert ? [`--rpccert=${rpcCert}`] : []),
];

const reportStartError = async ({ mainWindow }: WalletLaunch, error: Error) => {
  const text = `Error running tavwallet.  Check logs and restart! ${error}`;
  log("error", text);
  try {
    await mainWindow.showAlert(text);
    mainWindow.close();
  } catch (windowError) {
    log("error", `The wallet window did not show an error: ${windowError}`);
  }
};

const reportExit = (page: Recipient<PageEvents>, { code, isFailure, reason }: Exit) => {
  if (isFailure) {
    log("error", `vavidurid closed due to an error: ${reason}`);
    sendToPage(page, "error-received", false, reason);
  } else {
    log("info", `vavidurid exited with code ${code}`);
  }
  ClearVaviduridLogs();
};

const runVavidurid =
  (launch: WalletLaunch, prepare: (rpc: WalletRpcSettings) => void): Work<WalletStartResult> =>
  async (run) => {
    const { isDebug, extraWalletArgs } = getProgramOptions();
    const { rpcListen } = launch.rpc;
    // the daemon would not start while another program uses the port, which only the exchange needs
    const lacksRpc = Boolean(rpcListen) && (await isInUse(new URL(`http://${rpcListen}`)));
    if (lacksRpc) log("warn", `Another program uses ${rpcListen}: the exchange can't reach the wallet`);
    const rpc = lacksRpc ? {} : launch.rpc;
    prepare(rpc);
    const args = getArgs(launch);
    const executable = findExecutable("vavidurid", "tavwallet");
    const pipe = createMessagePipe();
    const extraArgs = extraWalletArgs ? parseWords(extraWalletArgs) : [];
    args.push(...pipe.args);
    log("info", `Starting ${executable} with ${[...args, ...withoutSecrets(extraArgs)].join()}`);

    const child = run.spawn(executable, [...args, ...extraArgs, ...getRpcArgs(rpc)], {
      name: "tavwallet",
      coins: launch.testnet ? TESTNET : MAINNET,
      timeoutMs,
      closePipes: pipe.close,
      stdio: ["ignore", "pipe", "pipe", "ignore", "pipe"],
      onOutput: (chunk, ownStream) => {
        AddToVaviduridLog(ownStream, chunk, isDebug);
        AddToPrivacyLog(ownStream, chunk);
      },
    });
    if (child.isAlive) {
      log("info", `vavidurid started with pid:${child.pid}`);
      const succeed = (started: WalletStartResult) => run.succeed(lacksRpc ? { ...started, lacksRpc } : started);
      listen(child, pipe.openMessages(child), { ...run, succeed });
    }
    const exit = await child.exited.catch((error: Error) => {
      void reportStartError(launch, error);
      throw error;
    });
    clientIdentity = undefined;
    if (exit.isFailure) run.fail(new Error(exit.reason));
    if (!launch.daemonIsAdvanced) reportExit(launch.mainWindow.webContents, exit);
  };

/** The target of a start: another wallet needs another daemon. */
const targetOf = ({ testnet, walletName }: Pick<WalletLaunch, "testnet" | "walletName">) =>
  JSON.stringify([testnet, walletName]);

/** Whether this wallet's daemon is starting or running. */
export const isVaviduridFor = (testnet: boolean, walletName: string): boolean =>
  vavidurid.isFor(targetOf({ testnet, walletName }));

/**
 * Resolves once the daemon has reported its port. The wallet's files are prepared only when a new daemon is started,
 * after the previous one has exited.
 */
export const launchVAVIdurid = (
  launch: WalletLaunch,
  prepare: (rpc: WalletRpcSettings) => void = () => {},
): Promise<WalletStartResult> => vavidurid.start(targetOf(launch), runVavidurid(launch, prepare));
