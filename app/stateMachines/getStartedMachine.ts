/**
 * The state machine from the first screen after the questions of the first run to an opened wallet that is set up.
 *
 * It only stores its context and changes states. The work on entering a state is done by the action of the same name in
 * `startSteps.tsx`; these actions and the screens send events. An event that a state does not handle is ignored, so a
 * late answer to a previous state has no effect.
 *
 * The context contains the private passphrase while the wallet is opening: attach no inspector to this state machine.
 */

import { assign, cancel, raise, setup, stopChild } from "xstate";
import type { DaemonRpcCredentials, SelectedWallet } from "#app/constants/channels.ts";
import {
  type CreateWalletInput,
  CreateWalletMachine,
  type CreateWalletOutcome,
  type CreateWalletRef,
} from "./CreateWalletMachine.ts";
import { SetupWalletConfigMachine, type SetupWalletRef } from "./SetupWalletConfigMachine.ts";

/**
 * The context starts empty, so each field is optional. `assign` merges its result into the
 * context: a field left out of the result keeps its value, and clearing one takes an explicit
 * undefined.
 */
export type GetStartedContext = {
  /**
   * Present only while `creatingWallet` is active. On exit the child is stopped first and the
   * field cleared second; in the other order the stop action would no longer find the child.
   */
  createWalletRef?: CreateWalletRef;
  /**
   * The counterpart for `settingUpWallet`, with the same order on exit: stop the child, then clear
   * the reference.
   */
  settingUpWalletRef?: SetupWalletRef;
  /**
   * Set when a wallet is submitted and read by `isAtStartWallet`, which answers with an ERROR if
   * it is missing. It is cleared together with `passPhrase`, whenever an opening fails or is
   * cancelled.
   */
  selectedWallet?: SelectedWallet;
  /** shown on the start screens: a text, an error, a record or a React element */
  error?: unknown;
  /**
   * Kept apart from `error`, because a failed reading of the list is retried while the list stays
   * on screen. WALLETS_LISTED clears it, and so does leaving or re-entering `choosingWallet`.
   */
  availableWalletsError?: unknown;
  /** A watching-only wallet whose creation was interrupted: its public key is still missing. */
  unfinishedWallet?: SelectedWallet;
  /** the next four fields describe the wallet to be created */
  isCreateNewWallet?: boolean;
  /**
   * CREATE_WALLET sets this to the opposite of `isNew`: with `isNew: false`, `isCreateNewWallet`
   * becomes false and this one true. Without `isNew`, both keep their values.
   */
  isRestoreNewWallet?: boolean;
  /**
   * Unlike the two fields above, this and `isLedger` have no fallback in CREATE_WALLET: an event
   * without them clears them, so the device of an earlier attempt doesn't carry over.
   */
  isTrezor?: boolean;
  isLedger?: boolean;
  /**
   * Once true, it stays true for the life of the state machine, since no transition resets it.
   * `isSyncingRPC` uses it to choose between the SPV synchronisation and the one through a full
   * node.
   */
  isSPV?: boolean;
  /**
   * Also decides where a daemon error leads: with it, `isAtDaemonError` sends the error on to
   * `startAdvancedDaemon`; without it, the error page is opened after a short delay.
   */
  isAdvancedDaemon?: boolean;
  /** entered in this run, to create the wallet or to discover its accounts */
  passPhrase?: string;
  /** The wallet has synchronised, and waits for the user to open it. */
  isSynced?: boolean;
};

type Modes = { isSPV?: boolean; isAdvancedDaemon?: boolean };
/**
 * These events carry the error inside `payload`, where `keepError` doesn't look. Their transitions
 * need `payloadErrorOf`, or leave the error to the entry action of the next state, as
 * `daemonError` does.
 */
type Failed = { payload?: { error?: unknown } };
type Choice = { selectedWallet?: SelectedWallet; error?: unknown };

/**
 * Three senders use these events: the entry actions, the screens and the child that creates a
 * wallet, whose outcomes are merged in at the end. START_ADVANCED_DAEMON can carry an error in
 * either place: `preStart` and `stoppingDaemon` read `error`, `daemonError` reads `payload.error`.
 */
export type GetStartedEvent =
  | ({ type: "START_SPV" } & Modes)
  | ({ type: "START_ADVANCED_DAEMON"; error?: unknown } & Modes & Failed)
  | ({ type: "START_REGULAR_DAEMON"; error?: unknown } & Modes)
  | { type: "START_CLI_REMOTE_DAEMON"; remoteCredentials?: DaemonRpcCredentials }
  | ({ type: "CHOOSE_WALLET" } & Modes & Choice)
  | ({ type: "SUBMIT_CHOOSE_WALLET" } & Modes & Choice)
  | { type: "CONTINUE" }
  | { type: "BACK" }
  | { type: "ERROR"; error?: unknown }
  | {
      type: "CONNECT_DAEMON";
      payload?: { started?: unknown; credentials?: DaemonRpcCredentials; appdata?: string };
    }
  | ({ type: "ERROR_STARTING_DAEMON" } & Failed)
  | { type: "SUBMIT_REMOTE"; remoteCredentials: DaemonRpcCredentials }
  | { type: "SUBMIT_APPDATA"; appdata: string }
  | { type: "SYNC_DAEMON"; error?: unknown }
  | ({ type: "ERROR_CONNECTING_DAEMON" } & Failed)
  | { type: "CHECK_NETWORK_MATCH"; error?: unknown }
  | ({ type: "ERROR_SYNCING_DAEMON" } & Failed)
  | ({ type: "ERROR_NETWORK_DAEMON" } & Failed)
  | { type: "CREATE_WALLET"; isNew?: boolean; isTrezor?: boolean; isLedger?: boolean }
  | { type: "COMPLETE_WATCHING_WALLET" }
  | { type: "AVAILABLE_WALLET_ERROR"; error?: unknown }
  | { type: "LIST_WALLETS" }
  | { type: "WALLETS_LISTED" }
  | { type: "SYNC_RPC" }
  | { type: "WALLET_PUBPASS_INPUT" }
  | { type: "WALLET_DISCOVERACCOUNTS_PASS" }
  | { type: "SETPASSPHRASE"; passPhrase: string }
  | { type: "WALLET_SYNCED" }
  | { type: "CANCEL_SYNCING_WALLET" }
  | ({ type: "ERROR_SYNCING_WALLET" } & Failed)
  | ({ type: "NODE_LOST" } & Failed)
  | ({ type: "SHOW_CREATE_WALLET" } & CreateWalletInput)
  | { type: "SHOW_SETTING_UP_WALLET" }
  | CreateWalletOutcome;

/**
 * Milliseconds between a failed reading of the list and the next one. Each failure cancels the
 * pending retry before it schedules its own, so failures in quick succession leave one timer. If
 * it fires after `choosingWallet` was left, the raised LIST_WALLETS finds no handler and is
 * ignored.
 */
export const LIST_RETRY_MS = 3000;

/**
 * The explicit undefined values are what clears the fields, as an empty object would leave both in
 * place. Wallet and passphrase go together, so that a passphrase typed for one wallet isn't tried
 * on the next.
 */
const NO_WALLET = { selectedWallet: undefined, passPhrase: undefined };

/**
 * Gives undefined for an event without an error, so `keepError` also clears: a plain BACK from
 * `preCreateWallet` or a CONTINUE from `startAdvancedDaemon` removes the last error.
 */
const errorOf = (event: GetStartedEvent): unknown => ("error" in event ? event.error : undefined);
/**
 * A missing payload counts as no error, so the transition then clears the stored one.
 */
const payloadErrorOf = ({ payload }: Failed): unknown => payload?.error;

/**
 * Combines with "or", so an event can switch a mode on but not off: with `isSPV` true in the
 * context and false in the event, the result is true.
 */
const modesOf = (context: GetStartedContext, { isSPV, isAdvancedDaemon }: Modes) => ({
  isSPV: isSPV || context.isSPV,
  isAdvancedDaemon: isAdvancedDaemon || context.isAdvancedDaemon,
});

/**
 * The two fields differ on purpose in what an omission means: without a wallet in the event the
 * current one is kept, but without an error the stored one is cleared.
 */
const chosen = (context: GetStartedContext, { selectedWallet, error }: Choice) => ({
  selectedWallet: selectedWallet ?? context.selectedWallet,
  error,
});

/**
 * Stands in for each entry action until `provide` replaces it. With it the state machine also runs
 * alone: it then stays in a state until somebody sends the event that the action would have sent.
 */
const nothing = () => {};

/**
 * Registers the names that the states below use as strings. An entry action added to a state needs
 * its name here as well as its work in `startSteps`. `keepError` and `dropWallet` have their real
 * implementation here, because they change only the context.
 */
const machine = setup({
  types: { context: {} as GetStartedContext, events: {} as GetStartedEvent },
  actors: { createWallet: CreateWalletMachine, setUpWallet: SetupWalletConfigMachine },
  actions: {
    isAtPreStart: nothing,
    isAtStartSPV: nothing,
    isAtStartingDaemon: nothing,
    isAtStoppingDaemon: nothing,
    isAtDaemonError: nothing,
    isAtStartAdvancedDaemon: nothing,
    isAtConnectingDaemon: nothing,
    isAtSyncingDaemon: nothing,
    isAtCheckNetworkMatch: nothing,
    isAtChoosingWallet: nothing,
    isAtStartWallet: nothing,
    isAtWalletPubpassInput: nothing,
    isAtWalletDiscoverAccountsPassInput: nothing,
    isSyncingRPC: nothing,
    keepError: assign(({ event }) => ({ error: errorOf(event) })),
    /** A failed wallet is not retried automatically: the list is shown with the error. */
    dropWallet: assign(NO_WALLET),
  },
});

/** Enters the state again, which repeats its work or shows the error. */
const again = <State extends string>(target: State) => ({ target, reenter: true, actions: "keepError" as const });

/** The user cancelled the opening, at any step, and the wallet is closed. */
const cancelled = { target: "#getStarted.startMachine.choosingWallet", actions: "dropWallet" as const };

/**
 * With a full node the way is `startingDaemon`, `connectingDaemon`, `syncingDaemon`,
 * `checkingNetworkMatch`, `choosingWallet`; with SPV it is `startSpv`, then `choosingWallet`.
 * Opening a wallet continues through `startingWallet` and, if needed, the two passphrase states to
 * `syncingRPC` and `settingUpWallet`. SHOW_CREATE_WALLET is handled by the parent `startMachine`,
 * so it works from each of its inner states. A created wallet returns to `preStart`, which decides
 * the way anew.
 */
export const getStartedMachine = machine.createMachine({
  id: "getStarted",
  context: {},
  initial: "startMachine",
  states: {
    startMachine: {
      initial: "preStart",
      on: { SHOW_CREATE_WALLET: "creatingWallet" },
      states: {
        preStart: {
          entry: "isAtPreStart",
          on: {
            START_SPV: {
              // If the guard refuses, the event is dropped and the state machine waits in
              // `preStart`. The event's type alone isn't enough: the flag has to be set too.
              guard: ({ event }) => Boolean(event.isSPV),
              target: "startSpv",
              actions: assign({ isSPV: true }),
            },
            START_ADVANCED_DAEMON: {
              // `isAtPreStart` puts the context's error on this event, and `keepError` stores it
              // again. That is how the error of a lost node gets through `preStart` to the
              // advanced start screen.
              guard: ({ event }) => Boolean(event.isAdvancedDaemon),
              target: "startAdvancedDaemon",
              actions: ["keepError", assign({ isAdvancedDaemon: true })],
            },
            START_REGULAR_DAEMON: {
              // Takes the event only if neither mode is set. If the same flags are sent with all
              // three start events, `{}` passes here alone, and `{ isSPV: true }` passes only the
              // SPV guard.
              guard: ({ event }) => !event.isAdvancedDaemon && !event.isSPV,
              target: "startingDaemon",
            },
            START_CLI_REMOTE_DAEMON: {
              // The credentials aren't stored in the context: `isAtConnectingDaemon` reads them
              // from the event that entered the state. Without them it would connect as to a local
              // node, so the event is refused.
              guard: ({ event }) => Boolean(event.remoteCredentials),
              target: "connectingDaemon",
            },
            CHOOSE_WALLET: {
              target: "choosingWallet",
              actions: assign(({ context, event }) => ({ ...modesOf(context, event), ...chosen(context, event) })),
            },
            SUBMIT_CHOOSE_WALLET: {
              target: "startingWallet",
              actions: assign(({ context, event }) => ({ ...modesOf(context, event), ...chosen(context, event) })),
            },
          },
        },
        startSpv: { entry: "isAtStartSPV", on: { CONTINUE: "choosingWallet" } },

        startingDaemon: {
          entry: "isAtStartingDaemon",
          on: {
            CONNECT_DAEMON: "connectingDaemon",
            START_ADVANCED_DAEMON: "startAdvancedDaemon",
            ERROR_STARTING_DAEMON: "daemonError",
            BACK: "stoppingDaemon",
          },
        },
        // the user cancelled the wait for the node, and chooses another one
        stoppingDaemon: {
          entry: "isAtStoppingDaemon",
          on: {
            START_ADVANCED_DAEMON: {
              target: "startAdvancedDaemon",
              actions: ["keepError", assign({ isAdvancedDaemon: true })],
            },
          },
        },
        daemonError: {
          entry: "isAtDaemonError",
          on: {
            START_ADVANCED_DAEMON: {
              target: "startAdvancedDaemon",
              actions: assign(({ event }) => ({ error: payloadErrorOf(event) })),
            },
          },
        },
        startAdvancedDaemon: {
          entry: "isAtStartAdvancedDaemon",
          // a new attempt clears the last error
          on: {
            SUBMIT_REMOTE: { target: "connectingDaemon", actions: "keepError" },
            SUBMIT_APPDATA: { target: "startingDaemon", actions: "keepError" },
            CONTINUE: { target: "startingDaemon", actions: "keepError" },
          },
        },
        connectingDaemon: {
          entry: "isAtConnectingDaemon",
          on: {
            SYNC_DAEMON: { target: "syncingDaemon", actions: "keepError" },
            ERROR_CONNECTING_DAEMON: "daemonError",
            BACK: "stoppingDaemon",
          },
        },
        syncingDaemon: {
          entry: "isAtSyncingDaemon",
          on: {
            CHECK_NETWORK_MATCH: { target: "checkingNetworkMatch", actions: "keepError" },
            ERROR_SYNCING_DAEMON: "daemonError",
            BACK: "stoppingDaemon",
          },
        },
        checkingNetworkMatch: {
          entry: "isAtCheckNetworkMatch",
          on: { CHOOSE_WALLET: "choosingWallet", ERROR_NETWORK_DAEMON: "daemonError" },
        },

        choosingWallet: {
          entry: "isAtChoosingWallet",
          exit: assign({ availableWalletsError: undefined }),
          on: {
            SUBMIT_CHOOSE_WALLET: {
              target: "startingWallet",
              actions: assign(({ context, event }) => chosen(context, event)),
            },
            CREATE_WALLET: {
              target: "preCreateWallet",
              actions: assign(({ context, event: { isNew, isTrezor, isLedger } }) => ({
                error: "",
                unfinishedWallet: undefined,
                isCreateNewWallet: isNew ?? context.isCreateNewWallet,
                isRestoreNewWallet: isNew === undefined ? context.isRestoreNewWallet : !isNew,
                isTrezor,
                isLedger,
              })),
            },
            ERROR: again("choosingWallet"),
            // repeated until it succeeds: without the list, the wallets seem gone
            AVAILABLE_WALLET_ERROR: {
              actions: [
                assign(({ event }) => ({ error: "", availableWalletsError: event.error })),
                cancel("retry"),
                raise({ type: "LIST_WALLETS" }, { delay: LIST_RETRY_MS, id: "retry" }),
              ],
            },
            LIST_WALLETS: { actions: "isAtChoosingWallet" },
            WALLETS_LISTED: { actions: assign({ availableWalletsError: undefined }) },
          },
        },
        preCreateWallet: {
          // the error of a failed creation ends with its screen
          on: { BACK: { target: "choosingWallet", actions: "keepError" }, ERROR: again("preCreateWallet") },
        },

        startingWallet: {
          entry: "isAtStartWallet",
          on: {
            SYNC_RPC: "syncingRPC",
            WALLET_PUBPASS_INPUT: "walletPubpassInput",
            WALLET_DISCOVERACCOUNTS_PASS: "walletDiscoverAccountsPassInput",
            CANCEL_SYNCING_WALLET: cancelled,
            COMPLETE_WATCHING_WALLET: {
              target: "preCreateWallet",
              actions: assign(({ context: { selectedWallet } }) => ({
                ...NO_WALLET,
                error: "",
                unfinishedWallet: selectedWallet,
                isCreateNewWallet: false,
                isRestoreNewWallet: true,
                isTrezor: selectedWallet?.value.isTrezor,
                isLedger: selectedWallet?.value.isLedger,
              })),
            },
            ERROR: { target: "choosingWallet", actions: ["keepError", "dropWallet"] },
          },
        },
        walletPubpassInput: {
          entry: "isAtWalletPubpassInput",
          on: {
            WALLET_DISCOVERACCOUNTS_PASS: "walletDiscoverAccountsPassInput",
            CONTINUE: "syncingRPC",
            CANCEL_SYNCING_WALLET: cancelled,
            ERROR: again("walletPubpassInput"),
          },
        },
        walletDiscoverAccountsPassInput: {
          entry: "isAtWalletDiscoverAccountsPassInput",
          on: {
            SETPASSPHRASE: {
              target: "syncingRPC",
              actions: assign(({ event }) => ({ passPhrase: event.passPhrase })),
            },
            CANCEL_SYNCING_WALLET: cancelled,
            ERROR: again("walletDiscoverAccountsPassInput"),
          },
        },
        syncingRPC: {
          entry: "isSyncingRPC",
          // however this wallet is left, the next one has to synchronise first
          exit: assign({ isSynced: undefined }),
          on: {
            WALLET_SYNCED: { actions: assign({ isSynced: true }) },
            SHOW_SETTING_UP_WALLET: "#getStarted.settingUpWallet",
            WALLET_DISCOVERACCOUNTS_PASS: "walletDiscoverAccountsPassInput",
            CANCEL_SYNCING_WALLET: cancelled,
            ERROR_SYNCING_WALLET: {
              target: "choosingWallet",
              actions: ["dropWallet", assign(({ event }) => ({ error: payloadErrorOf(event) }))],
            },
            // no wallet could synchronise without its full node, which has to be started or found again first
            NODE_LOST: {
              target: "preStart",
              actions: ["dropWallet", assign(({ event }) => ({ error: payloadErrorOf(event) }))],
            },
          },
        },
      },
    },

    creatingWallet: {
      entry: assign(({ spawn, event }) => {
        // The cast holds because SHOW_CREATE_WALLET is the only transition into this state.
        // Another way in would have to bring the same fields, or the child would start with
        // undefined ones.
        const { isNew, walletMasterPubKey, isTrezor, isLedger } = event as CreateWalletInput;
        // The reference is kept in the context so that the screens can send events straight to the
        // child. What it reports is handled below: BACK and ERROR drop the wallet, while
        // WALLET_CREATED stores the passphrase for the synchronisation that follows.
        return { createWalletRef: spawn("createWallet", { input: { isNew, walletMasterPubKey, isTrezor, isLedger } }) };
      }),
      exit: [stopChild(({ context }) => context.createWalletRef ?? ""), assign({ createWalletRef: undefined })],
      on: {
        BACK: { target: "#getStarted.startMachine.choosingWallet", actions: ["keepError", "dropWallet"] },
        WALLET_CREATED: {
          target: "#getStarted.startMachine.preStart",
          actions: assign(({ event }) => ({ error: "", passPhrase: event.passPhrase })),
        },
        ERROR: { target: "#getStarted.startMachine.choosingWallet", actions: ["keepError", "dropWallet"] },
      },
    },

    settingUpWallet: {
      entry: assign(({ spawn, context }) => {
        // Read once, on entry. The passphrase comes from the creation or from SETPASSPHRASE, and
        // is undefined if neither supplied one.
        const { selectedWallet, isCreateNewWallet, isRestoreNewWallet, passPhrase } = context;
        const { isWatchingOnly, isTrezor, isLedger } = selectedWallet ?? {};
        const flags = { isWatchingOnly, isTrezor, isLedger };
        const input = { selectedWallet, isCreateNewWallet, isRestoreNewWallet, passPhrase, ...flags };
        // The child works with this input alone: a later change to the parent's context doesn't
        // reach it. Cancelling leaves the state, which stops the child, and then drops the wallet
        // and its passphrase.
        return { settingUpWalletRef: spawn("setUpWallet", { input }) };
      }),
      exit: [stopChild(({ context }) => context.settingUpWalletRef ?? ""), assign({ settingUpWalletRef: undefined })],
      on: { CANCEL_SYNCING_WALLET: cancelled },
    },
  },
});
