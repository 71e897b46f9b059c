/**
 * Starts and stops the Lightning daemon of the open wallet, which works on one of the wallet's accounts.
 *
 * A start has several stages; if one fails, the daemon is stopped and a notice shown. Closing the wallet cancels the
 * start and stops the daemon. Only a successful start is stored in the wallet's configuration.
 */

import { fs, ln, wallet } from "#app/bridge.ts";
import type { LNDaemonCredentials } from "#app/constants/channels.ts";
import { LN_ACCOUNT, LN_WALLET_EXISTS } from "#app/constants/config.ts";
import type { ClientKey } from "#app/constants/records.ts";
import { errorCode, hasReason } from "#app/helpers/errors.ts";
import { required } from "#app/helpers/required.ts";
import { balances, isTestNet, requireWalletService } from "#app/selectors/index.ts";
import { type Command, type State, type Step, WalletClosed } from "#app/store/index.ts";
import { createAccount } from "../accounts/accountNames.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { logError } from "../core/errorLog.ts";
import { walletConfigOf } from "../core/walletConnection.ts";
import { getAutopilotStatus } from "./autopilot.ts";
import { getScbInfo } from "./backups.ts";
import { updateChannelList } from "./channels.ts";
import { getTransactions } from "./funds.ts";
import { followExpiries, listLatestInvoices } from "./invoices.ts";
import { getDescribeGraph } from "./networkQueries.ts";
import { updateLNChannelBalances, updateLNWalletBalances, updateLNWalletInfo } from "./nodeBalances.ts";
import { closeClients } from "./nodeClients.ts";
import { subscribeChannelEvents, subscribeToInvoices } from "./nodeStreams.ts";
import { listLatestPayments, resumePayments } from "./payments.ts";

/** In place of an account number: create a new account. */
export const CREATE_LN_ACCOUNT = "**create ln account**";
const LN_ACCOUNT_NAME = "LN Account";

export const LNWALLET_STARTUPSTAGE_STARTZERIRA = "LNWALLET_STARTUPSTAGE_STARTZERIRA";
export const LNWALLET_STARTUPSTAGE_UNLOCK = "LNWALLET_STARTUPSTAGE_UNLOCK";
export const LNWALLET_STARTUPSTAGE_CONNECT = "LNWALLET_STARTUPSTAGE_CONNECT";
export const LNWALLET_STARTUPSTAGE_STARTUPSYNC = "LNWALLET_STARTUPSTAGE_STARTUPSYNC";
export const LNWALLET_STARTUPSTAGE_SCBRESTORE = "LNWALLET_STARTUPSTAGE_SCBRESTORE";

const CONNECTION_TRIES = 20;
const POLL_PAUSE = 3000;

/** The gRPC status of a service that isn't available yet, or no longer, like the unlock service after unlocking. */
const UNIMPLEMENTED = 12;

const walletPathOf = (state: State): string => wallet.getWalletPath(isTestNet(state), state.daemon.walletName ?? "");

// ---- Settings in the wallet's configuration

export const getLNWalletConfig =
  (): Step<{ walletExists: boolean; account: number | null }> => (_dispatch, getState) => {
    const config = walletConfigOf(getState());
    return {
      walletExists: config.get<boolean>(LN_WALLET_EXISTS, false),
      account: config.get<number | null>(LN_ACCOUNT, null),
    };
  };

export const setLNWalletConfig =
  (accountNumber: number): Step =>
  (_dispatch, getState) => {
    const config = walletConfigOf(getState());
    // in this order: a Lightning wallet without an account could never start again
    config.set(LN_ACCOUNT, accountNumber);
    config.set(LN_WALLET_EXISTS, true);
  };

// ---- Starting

type StageFailed =
  `LNWALLET_${"STARTZERIRA" | "UNLOCK" | "CONNECT" | "STARTUPSYNC" | "SCBRESTORE" | "SCBRESTOREUNPACK"}_FAILED`;

/** The error of a failed stage, with the type of the action that reports it. */
class StageFailure extends Error {
  readonly type: StageFailed;
  readonly reason: unknown;

  constructor(type: StageFailed, reason: unknown) {
    super(type);
    this.type = type;
    this.reason = reason;
  }
}

const failingWith = async <T>(type: StageFailed, work: () => Promise<T>): Promise<T> => {
  try {
    return await work();
  } catch (error) {
    throw error instanceof WalletClosed ? error : new StageFailure(type, error);
  }
};

type AccountChoice = typeof CREATE_LN_ACCOUNT | number | null;

/**
 * Starts the daemon and all that the Lightning screens need. The account is left out for a wallet that has its
 * Lightning wallet already. Rejects only when a new account can't be created; other failures are shown as notices.
 */
export const startZerira =
  (passphrase: string, isAutopilot: boolean, account?: AccountChoice, backupPath = ""): Command =>
  (dispatch, _getState, session) =>
    session.once("startZerira", () => dispatch(start(passphrase, isAutopilot, account, backupPath)));

const start =
  (passphrase: string, isAutopilot: boolean, choice: AccountChoice | undefined, backupPath: string): Command =>
  async (dispatch, getState) => {
    dispatch({ type: "LNWALLET_STARTUP_ATTEMPT" });
    let isLaunched = false;
    try {
      // asked first, because the backup is read only once the daemon runs
      if (backupPath) await failingWith("LNWALLET_SCBRESTORE_FAILED", () => fs.confirmPath(backupPath, "read"));
      const account = await dispatch(chooseAccount(passphrase, choice));
      const credentials = await failingWith("LNWALLET_STARTZERIRA_FAILED", async () => {
        dispatch({ type: "LNWALLET_STARTUP_CHANGEDSTAGE", stage: LNWALLET_STARTUPSTAGE_STARTZERIRA });
        if (typeof account !== "number") throw new Error("no account was chosen for the Lightning wallet");
        const state = getState();
        const node = wallet.getVavaRpcCredentials();
        return ln.startZerira(account, state.grpc.port, node, walletPathOf(state), isTestNet(state), isAutopilot);
      });
      isLaunched = true;
      const chosen = required(account, "account of the Lightning wallet");
      await dispatch(bringUp(credentials, chosen, passphrase, backupPath));
      // the disk may be full
      await failingWith("LNWALLET_STARTZERIRA_FAILED", async () => dispatch(setLNWalletConfig(chosen)));
      dispatch(loadLNStartupInfo());
      dispatch({ type: "LNWALLET_STARTUP_SUCCESS" });
    } catch (error) {
      if (!(error instanceof StageFailure)) throw error;
      const reason = isLaunched ? await whyEnded(error.reason) : error.reason;
      if (isLaunched) dispatch(giveUp(typeof choice === "number" || choice === CREATE_LN_ACCOUNT));
      dispatch({ type: "LNWALLET_STARTUP_FAILED" });
      dispatch({ type: error.type, error: reason });
    }
  };

/** When the daemon has exited, its last log line explains more than the failed connection. */
const whyEnded = async (error: unknown): Promise<unknown> =>
  (await ln.zeriraCreds()) ? error : `the daemon has ended: ${await wallet.getZeriraLastLogLine()}`;

/** Reuses the account that a failed start created: an account's name can't be used twice. */
const chooseAccount =
  (passphrase: string, choice: AccountChoice | undefined): Command<number | null> =>
  async (dispatch, getState) => {
    if (typeof choice === "number") return choice;
    if (choice !== CREATE_LN_ACCOUNT) return dispatch(getLNWalletConfig()).account;
    const earlier = balances(getState()).find(({ accountName }) => accountName === LN_ACCOUNT_NAME);
    if (earlier) return earlier.accountNumber;
    try {
      return await dispatch(createAccount(passphrase, LN_ACCOUNT_NAME));
    } catch (error) {
      dispatch({ type: "LNWALLET_CREATEACCOUNT_FAILED", error });
      dispatch({ type: "LNWALLET_STARTUP_FAILED" });
      throw error;
    }
  };

/** Waits from the daemon's launch until all its services answer. */
const bringUp =
  (credentials: LNDaemonCredentials, account: number, passphrase: string, backupPath: string): Command =>
  async (dispatch) => {
    const { address, port, certPath, macaroonPath } = credentials;
    const stage = (id: string) => dispatch({ type: "LNWALLET_STARTUP_CHANGEDSTAGE", stage: id });

    await failingWith("LNWALLET_UNLOCK_FAILED", async () => {
      stage(LNWALLET_STARTUPSTAGE_UNLOCK);
      const unlocker = await ln.getWalletUnlockerClient(address, port, certPath);
      try {
        await ln.unlockWallet(unlocker, passphrase, wallet.getVaviduridGrpcKeyCert() ?? new Uint8Array());
      } catch (error) {
        // a daemon that kept running is already unlocked
        if (errorCode(error) !== UNIMPLEMENTED) throw error;
      } finally {
        ln.closeClients([unlocker]);
      }
    });
    const { client } = await failingWith("LNWALLET_CONNECT_FAILED", () => {
      stage(LNWALLET_STARTUPSTAGE_CONNECT);
      return dispatch(connectToLNWallet(address, port, certPath, macaroonPath, account));
    });
    await failingWith("LNWALLET_STARTUPSYNC_FAILED", () => {
      stage(LNWALLET_STARTUPSTAGE_STARTUPSYNC);
      return dispatch(waitForZeriraSynced(client));
    });
    stage(LNWALLET_STARTUPSTAGE_SCBRESTORE);
    if (!backupPath) return;
    try {
      await ln.restoreBackup(client, backupPath);
    } catch (error) {
      const isForeign = hasReason(error, "FOREIGN_BACKUP");
      throw new StageFailure(isForeign ? "LNWALLET_SCBRESTOREUNPACK_FAILED" : "LNWALLET_SCBRESTORE_FAILED", error);
    }
  };

/** Cleans up after a failed start; the main process removes only a directory that this start created. */
const giveUp =
  (isFirstStart: boolean): Step =>
  (dispatch, getState) => {
    const state = getState();
    dispatch(closeClients());
    runInBackground(ln.stopZerira());
    if (isFirstStart) runInBackground(ln.removeZerira(state.daemon.walletName ?? "", isTestNet(state)));
  };

type Clients = { client: ClientKey; wtClient?: ClientKey };

/** Connects the four clients, and checks that the daemon uses the wallet's own account. */
export const connectToLNWallet =
  (
    address: string,
    port: string | number,
    certPath: string,
    macaroonPath: string,
    accountNumber: number | null,
  ): Command<Clients> =>
  async (dispatch, getState, session) => {
    const known = getState().ln.client;
    if (known) return { client: known };

    const opened: ClientKey[] = [];
    const open = async (connect: typeof ln.getLightningClient): Promise<ClientKey> => {
      const key = await connect(address, port, certPath, macaroonPath);
      opened.push(key);
      return key;
    };
    const connect = async () => {
      const lnClient = await open(ln.getLightningClient);
      const wtClient = await open(ln.getWatchtowerClient);
      const inClient = await open(ln.getLNInvoiceClient);
      const apClient = await open(ln.getLNAutopilotClient);
      await ln.getInfo(lnClient);
      return { lnClient, wtClient, inClient, apClient };
    };
    try {
      for (let tries = 1; ; tries++) {
        try {
          const clients = await connect();
          await dispatch(checkAddress(await ln.newAddress(clients.lnClient), accountNumber));
          dispatch({ type: "LNWALLET_CONNECT_SUCCESS", ...clients });
          return { client: clients.lnClient, wtClient: clients.wtClient };
        } catch (error) {
          const isStarting = errorCode(error) === UNIMPLEMENTED || hasReason(error, "NODE_STARTING");
          if (!isStarting) throw error;
          ln.closeClients(opened.splice(0));
          await session.pause(POLL_PAUSE);
          if (tries === CONNECTION_TRIES) throw error;
        }
      }
    } catch (error) {
      ln.closeClients(opened);
      throw error;
    }
  };

const checkAddress =
  (address: string, accountNumber: number | null): Command =>
  async (_dispatch, getState) => {
    const found = await wallet.validateAddress(requireWalletService(getState()), address);
    if (!found.isValid) throw new Error(`Invalid address returned by lnwallet: ${address}`);
    if (!found.isMine) throw new Error("Wallet returned that address from lnwallet is not owned");
    if (found.accountNumber !== accountNumber) {
      throw new Error(`Wallet returned that address is not from the ln account; account=${found.accountNumber}`);
    }
  };

/** Resolves shortly after the daemon reports that it is ready. */
export const waitForZeriraSynced =
  (client: ClientKey): Command =>
  async (dispatch, _getState, session) => {
    let firstRouterPruneHeight = 0;
    for (;;) {
      const info = await ln.getInfo(client);
      if (info.serverActive) break;
      const lastZeriraLogLine = await wallet.getZeriraLastLogLine();
      const { routerPruneTarget, routerPruneHeight } = info;
      if (firstRouterPruneHeight === 0 && routerPruneTarget !== routerPruneHeight) {
        firstRouterPruneHeight = routerPruneHeight;
      }
      dispatch({ ...info, type: "LNWALLET_WAITSYNC_PROGRESS", lastZeriraLogLine, firstRouterPruneHeight });
      await session.pause(POLL_PAUSE);
    }
    await session.pause(POLL_PAUSE);
  };

/**
 * Loads the data of the Lightning screens. Each request may fail on its own; there may be no backup yet, for example.
 */
export const loadLNStartupInfo = (): Step => (dispatch) => {
  runInBackground(dispatch(updateLNWalletInfo()));
  runInBackground(dispatch(updateLNWalletBalances()));
  runInBackground(dispatch(updateLNChannelBalances()));
  dispatch(subscribeChannelEvents());
  runInBackground(dispatch(updateChannelList()));
  runInBackground(dispatch(listLatestPayments()));
  runInBackground(dispatch(resumePayments()));
  runInBackground(dispatch(listLatestInvoices()));
  dispatch(subscribeToInvoices());
  dispatch(followExpiries());
  runInBackground(dispatch(getScbInfo()));
  runInBackground(dispatch(getDescribeGraph()));
  runInBackground(dispatch(getAutopilotStatus()));
  dispatch(getTransactions(0, -1));
};

// ---- Opening and closing the wallet

/** Finds out whether the open wallet has a Lightning wallet, and connects to its daemon if that kept running. */
export const checkLnWallet = (): Command => async (dispatch, getState) => {
  const { walletExists, account } = dispatch(getLNWalletConfig());
  dispatch({ type: "LNWALLET_CHECKED", exists: walletExists });
  const { active, startAttempt } = getState().ln;
  // after a rescan, the node is connected already
  if (!walletExists || active || startAttempt) return;
  const credentials = await ln.zeriraCreds();
  // the daemon of the previous wallet may still be exiting
  const ownCertificate = fs.joinPaths(walletPathOf(getState()), "zerira", "tls.cert");
  if (credentials?.certPath !== ownCertificate) return;
  const { address, port, certPath, macaroonPath } = credentials;
  dispatch({ type: "LNWALLET_STARTUP_ATTEMPT" });
  try {
    const { client } = await dispatch(connectToLNWallet(address, port, certPath, macaroonPath, account));
    await dispatch(waitForZeriraSynced(client));
    dispatch(loadLNStartupInfo());
    dispatch({ type: "LNWALLET_STARTUP_SUCCESS" });
  } catch (error) {
    if (error instanceof WalletClosed) throw error;
    logError("The running Lightning daemon can't be used", error);
    dispatch(closeClients());
    dispatch({ type: "LNWALLET_STARTUP_FAILED" });
  }
};

/** Stops the daemon, also one that is still starting. */
export const stopZerira = (): Command => async (dispatch, getState) => {
  const state = getState();
  const { active, startAttempt, exists } = state.ln;
  if (!active && !startAttempt) return;
  dispatch(closeClients());
  runInBackground(ln.stopZerira());
  if (!exists) runInBackground(ln.removeZerira(state.daemon.walletName ?? "", isTestNet(state)));
  dispatch({ type: "LNWALLET_ZERIRA_STOPPED" });
};
