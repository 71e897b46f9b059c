/** The full node, the choices of the first run, and the list of wallets. */
import type { AvailableWallet, DaemonRpcCredentials, SelectedWallet } from "#app/constants/channels.ts";
import { type Bare, type Failure, none, type Requests, type Rules, type StateOf, slice } from "./core/slice.ts";

/** The slides already seen of each tutorial. */
export type VisitedTutorialTabs = Readonly<Record<string, number[]>>;

const fields = {
  application: {
    appVersion: "",
    /** a newer release's tag */
    updateAvailable: none<string>(),
    /** the four questions of the first run that are still to be shown */
    setLanguage: true,
    tutorial: true,
    showSpvChoice: true,
    showPrivacy: true,
    visitedTutorialTabs: {} as VisitedTutorialTabs,

    /** true from the request to start the node until it has exited */
    daemonStarting: false,
    daemonStarted: false,
    daemonStopped: false,
    daemonRemote: false,
    daemonConnected: false,
    /** credentials of the node that the application started */
    credentials: none<DaemonRpcCredentials>(),
    appdata: none<string>(),
    /** a text or an error record, as dispatched */
    daemonError: none<unknown>(),
    daemonWarning: none<string>(),
    daemonSynced: false,
    currentBlockCount: none<number>(),
    neededBlocks: 0 as number | undefined,
    /** seconds */
    timeLeftEstimate: none<number>(),
    /** milliseconds since 1970 */
    timeStart: 0 as number | undefined,
    /** how often the node was closed: work that waits for an earlier one ends */
    nodeClosings: 0,
    blockStart: 0 as number | undefined,

    availableWallets: none<AvailableWallet[]>(),
    previousWallet: none<SelectedWallet>(),
    shutdownRequested: false,
  },
  wallet: {
    walletReady: false,
    walletName: none<string>(),
    hiddenAccounts: [] as number[],
    walletError: none<unknown>(),
    /** Set while closing waits for work that has to be completed; with a way to close anyway once it takes too long. */
    closingWaits: none<{ closeAnyway?: () => void }>(),
  },
};

export type DaemonState = StateOf<typeof fields>;

export type DaemonPayloads = Requests<"CLOSEDAEMON" | "DELETE_VAVA" | "SYNC_DAEMON"> & {
  QUELMONT_VERSION: { msg?: string };
  SELECT_LANGUAGE: Bare;
  FINISH_TUTORIAL: Bare;
  SET_VISITED_TUTORIAL_TABS: { visitedTabs: VisitedTutorialTabs };
  FINISH_SPVCHOICE: Bare;
  FINISH_PRIVACY: Bare;
  DAEMONSTART_ATTEMPT: Bare;
  DAEMONSTART_SUCCESS: { credentials?: DaemonRpcCredentials; daemonRemote?: boolean; appdata?: string };
  DAEMONSTART_FAILURE: { err?: unknown };
  CONNECTDAEMON_ATTEMPT: Bare;
  CONNECTDAEMON_SUCCESS: { daemonRemote?: boolean };
  CONNECTDAEMON_FAILURE: Failure;
  CLOSEDAEMON_SUCCESS: Bare;
  DAEMONSYNCING_START: { currentBlockCount: number; timeStart: number; blockStart: number; syncHeight: number };
  DAEMONSYNCING_PROGRESS: { currentBlockCount: number; timeLeftEstimate?: number; syncHeight: number };
  /** dispatched twice: with the node's numbers, then with the chain's height alone */
  DAEMONSYNCED: { blockCount?: number; syncHeight?: number };
  DAEMONSTOPPED: Bare;
  /** the node had exited, and is restarted */
  DAEMON_RESTARTED: Failure;
  DAEMON_ERROR: Failure;
  DAEMON_WARNING: { warning?: string };
  CHECK_NETWORKMATCH_ATTEMPT: Bare;
  CHECK_NETWORKMATCH_SUCCESS: Bare;
  CHECK_NETWORKMATCH_FAILED: Failure;
  AVAILABLE_WALLETS: { availableWallets: AvailableWallet[]; previousWallet?: SelectedWallet };
  WALLETREADY: { walletName: string; hiddenAccounts: number[] };
  UPDATEHIDDENACCOUNTS: { hiddenAccounts: number[] };
  WALLET_ERROR: Failure;
  CLOSING_WAITS: { closeAnyway?: () => void };
  SESSION_ENDED: Bare;
  CLOSEWALLET_SUCCESS: Bare;
  CLOSEWALLET_FAILED: Failure;
  SHUTDOWN_REQUESTED: Bare;
  STARTRPC_FAILED: Failure;
  WALLET_WARNING: { warning?: string };
};

export const daemon = slice(fields, {
  QUELMONT_VERSION: ({ msg }) => ({ updateAvailable: msg }),
  SELECT_LANGUAGE: { setLanguage: false },
  FINISH_TUTORIAL: { tutorial: false },
  SET_VISITED_TUTORIAL_TABS: ({ visitedTabs }) => ({ visitedTutorialTabs: visitedTabs }),
  FINISH_SPVCHOICE: { showSpvChoice: false },
  FINISH_PRIVACY: { showPrivacy: false },

  DAEMONSTART_ATTEMPT: { daemonStarting: true },
  DAEMONSTART_SUCCESS: ({ credentials, daemonRemote = false, appdata }) => ({
    daemonStarted: true,
    daemonStopped: false,
    credentials,
    daemonRemote,
    appdata,
    daemonError: undefined,
  }),
  // so that the next attempt starts a node, and the error page has a reason to show
  DAEMONSTART_FAILURE: ({ err }) => ({ daemonStarting: false, daemonError: err }),
  CONNECTDAEMON_ATTEMPT: { daemonConnected: false, daemonError: undefined },
  CONNECTDAEMON_SUCCESS: ({ daemonRemote = false }) => ({
    daemonRemote,
    daemonConnected: true,
    daemonError: undefined,
  }),
  CONNECTDAEMON_FAILURE: ({ error }) => ({ daemonConnected: false, daemonError: error }),
  CLOSEDAEMON_ATTEMPT: (_, { nodeClosings }) => ({ nodeClosings: nodeClosings + 1, daemonWarning: undefined }),
  CLOSEDAEMON_SUCCESS: {
    daemonStarted: false,
    daemonStarting: false,
    daemonStopped: true,
    daemonSynced: false,
    credentials: undefined,
    appdata: undefined,
    currentBlockCount: undefined,
    timeLeftEstimate: undefined,
    timeStart: undefined,
    blockStart: undefined,
  },
  DAEMONSYNCING_START: ({ currentBlockCount, timeStart, blockStart, syncHeight }) => ({
    daemonStarted: true,
    currentBlockCount,
    timeStart,
    blockStart,
    neededBlocks: syncHeight,
    daemonWarning: undefined,
  }),
  DAEMONSYNCING_PROGRESS: ({ currentBlockCount, timeLeftEstimate, syncHeight }) => ({
    currentBlockCount,
    timeLeftEstimate,
    neededBlocks: syncHeight,
  }),
  DAEMONSYNCED: ({ blockCount, syncHeight }) => ({
    currentBlockCount: blockCount,
    neededBlocks: syncHeight,
    daemonSynced: true,
    daemonWarning: undefined,
  }),
  SYNC_DAEMON_FAILED: ({ error }) => ({ daemonError: error }),
  DAEMONSTOPPED: { daemonStarted: false, daemonStarting: false, daemonStopped: true },
  DAEMON_ERROR: ({ error }) => ({ daemonError: error }),
  DAEMON_WARNING: ({ warning }) => ({ daemonWarning: warning }),
  CHECK_NETWORKMATCH_ATTEMPT: { daemonError: undefined },
  CHECK_NETWORKMATCH_SUCCESS: { daemonError: undefined },
  CHECK_NETWORKMATCH_FAILED: ({ error }) => ({ daemonError: error }),

  AVAILABLE_WALLETS: ({ availableWallets, previousWallet }) => ({ availableWallets, previousWallet }),
  WALLETREADY: ({ walletName, hiddenAccounts }) => ({ walletReady: true, walletName, hiddenAccounts }),
  UPDATEHIDDENACCOUNTS: ({ hiddenAccounts }) => ({ hiddenAccounts }),
  WALLET_ERROR: ({ error }) => ({ walletError: error }),
  CLOSING_WAITS: ({ closeAnyway }) => ({ closingWaits: { closeAnyway } }),
  SESSION_ENDED: { closingWaits: undefined },
  CLOSEWALLET_SUCCESS: { daemonWarning: undefined },
  CLOSEWALLET_FAILED: ({ error }) => ({ walletError: error }),
  SHUTDOWN_REQUESTED: { shutdownRequested: true },
} satisfies Rules<DaemonState, DaemonPayloads>);
