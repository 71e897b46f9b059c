/** The Lightning daemon `zerira`. Its data are in its wallet's directory, and it uses one of the wallet's accounts. */
import { existsSync, renameSync } from "node:fs";
import path from "node:path";
import type { DaemonRpcCredentials, LNDaemonCredentials } from "#app/constants/channels.ts";
import { MAINNET, TESTNET } from "#app/constants/quelmont.ts";
import { findFreePort } from "./localPort.ts";
import { AddToZeriraLog, log } from "./logging.ts";
import { findExecutable, getProgramOptions } from "./programOptions.ts";
import { createStopPipe } from "./programPipes.ts";
import { supervise, type Work } from "./supervise.ts";

const timeoutMs = 20_000;

export const zerira = supervise<LNDaemonCredentials>("tavlnd");

export const GetZeriraPID = (): number | undefined => zerira.getPid();
export const GetZeriraCreds = (): LNDaemonCredentials | undefined => zerira.getAnswer();

const DEFAULT_PORT = 10009;

type LightningLaunch = {
  account: number;
  walletPort: string | number;
  walletPath: string;
  testnet: boolean;
  isAutopilot: boolean;
  prepare: (directory: string) => Promise<void>;
};

/**
 * The wallet's directory may have come from somebody else, whose options could open the node to the network, or name any
 * file for the daemon to overwrite.
 */
const setAside = (configuration: string) => {
  if (!existsSync(configuration)) return;
  renameSync(configuration, `${configuration}.unused`);
  log("warn", `tavlnd takes no options from ${configuration}, which was renamed`);
};

const runZerira =
  ({ account, walletPort, walletPath, testnet, isAutopilot, prepare }: LightningLaunch): Work<LNDaemonCredentials> =>
  async ({ spawn, succeed }) => {
    const { isDebug } = getProgramOptions();
    const directory = path.join(walletPath, "zerira");
    const configuration = path.join(directory, "zerira.conf");
    const certPath = path.join(directory, "tls.cert");
    const macaroonPath = path.join(directory, "admin.macaroon");
    // the local network sets the variable to 0, for any free port, so that several applications can run a node
    const port = await findFreePort(Number(process.env.QUELMONT_ZERIRA_PORT ?? DEFAULT_PORT));
    const args = [
      "--nolisten",
      "--norest",
      `--logdir=${path.join(directory, "logs")}`,
      `--datadir=${path.join(directory, "data")}`,
      `--tlscertpath=${certPath}`,
      `--tlskeypath=${path.join(directory, "tls.key")}`,
      `--configfile=${configuration}`,
      `--adminmacaroonpath=${macaroonPath}`,
      "--node=tavw",
      `--vavidurid.grpchost=127.0.0.1:${walletPort}`,
      `--vavidurid.certpath=${path.join(walletPath, "rpc.cert")}`,
      `--vavidurid.accountnumber=${account}`,
      "--wtclient.active",
      "--wtclient.sweep-fee-rate=10000000",
      ...(testnet ? ["--testnet"] : []),
      ...(isAutopilot ? ["--autopilot.active"] : []),
      ...(port === DEFAULT_PORT ? [] : [`--rpclisten=localhost:${port}`]),
    ];
    const executable = findExecutable("zerira", "tavlnd", " at");
    const stopPipe = createStopPipe("tavlnd");
    args.push(...stopPipe.args);
    log("info", `Starting ${executable} with ${args.join(" ")}`);

    await prepare(directory);
    setAside(configuration);

    const child = spawn(executable, args, {
      name: "tavlnd",
      coins: testnet ? TESTNET : MAINNET,
      timeoutMs,
      closePipes: stopPipe.close,
      stdio: ["ignore", "pipe", "pipe"],
      onOutput: (chunk, ownStream) => AddToZeriraLog(ownStream, chunk, isDebug),
    });
    if (child.isAlive) {
      log("info", `zerira started with pid:${child.pid}`);
      // Resolves without waiting until the daemon is ready: the page waits for that when it connects.
      succeed({ address: "localhost", port, certPath, macaroonPath });
    }
    const { code } = await child.exited;
    log("info", `zerira exited with code ${code}`);
  };

/**
 * Resolves as soon as the daemon is started. The node's credentials from the page are not needed. `prepare` runs before
 * a new daemon is started, after the previous one has exited.
 */
export const launchZERIra = (
  account: number,
  walletPort: string | number,
  _rpcCreds: Partial<DaemonRpcCredentials> | null | undefined,
  walletPath: string,
  testnet: boolean,
  isAutopilot: boolean,
  prepare: LightningLaunch["prepare"] = async () => {},
): Promise<LNDaemonCredentials> => {
  if (!Number.isInteger(account)) return Promise.reject(new Error(`tavlnd can't work on the account ${account}`));
  return zerira.start(
    // a restarted wallet daemon has another port
    JSON.stringify([path.resolve(walletPath), account, String(walletPort)]),
    runZerira({ account, walletPort, walletPath, testnet, isAutopilot, prepare }),
  );
};
