/**
 * The state machine for creating a wallet, from a new seed, the user's own seed or an extended public key. The creation
 * screen does the work of each state and sends events; the result is sent to the parent state machine.
 */
import { type ActorRefFrom, assign, sendParent, setup } from "xstate";

export type CreateWalletInput = {
  isNew?: boolean;
  /** for a watching-only wallet, hardware wallets included */
  walletMasterPubKey?: string;
  isTrezor?: boolean;
  isLedger?: boolean;
};

/** In hexadecimal, or an empty list while there is no seed. */
export type Seed = string | readonly unknown[];

export type CreateWalletContext = CreateWalletInput & {
  /** the words of a new seed */
  mnemonic?: string;
  seed?: Seed;
  passPhrase?: string;
  error?: unknown;
  completed?: boolean;
};

/** A field that is missing in the event stays unchanged, an empty text clears it. */
type Validated = { passPhrase?: string | null; seed?: Seed | null; error?: unknown };

export type CreateWalletEvent =
  | { type: "CREATE_WALLET"; isNew?: boolean }
  | { type: "RESTORE_WATCHING_ONLY_WALLET"; isWatchingOnly?: boolean }
  | { type: "RESTORE_WALLET"; isRestore?: boolean; isWatchingOnly?: boolean }
  | { type: "CONTINUE" }
  | { type: "SEED_GENERATED"; payload: { mnemonic: string; seed?: Seed } }
  | ({ type: "VALIDATE_DATA" } & Validated)
  | { type: "BACK"; isTestNet?: boolean }
  | { type: "WALLET_CREATED" }
  | { type: "ERROR"; payload?: { error?: unknown } };

/** The event for the parent state machine. */
export type CreateWalletOutcome =
  { type: "BACK" } | { type: "WALLET_CREATED"; passPhrase?: string } | { type: "ERROR"; error?: unknown };

const outcome = (event: CreateWalletOutcome) => event;

export const CreateWalletMachine = setup({
  types: {
    context: {} as CreateWalletContext,
    events: {} as CreateWalletEvent,
    input: {} as CreateWalletInput,
  },
  actions: {
    merge: assign(({ context, event }) => {
      const { passPhrase, seed, error } = event as Validated;
      return {
        passPhrase: passPhrase ?? context.passPhrase ?? "",
        seed: seed || context.seed || [],
        error: error ?? context.error ?? "",
      };
    }),
    cancel: sendParent(outcome({ type: "BACK" })),
  },
}).createMachine({
  id: "getStarted",
  context: ({ input }) => ({ ...input }),
  initial: "createWalletInit",
  states: {
    createWalletInit: {
      on: {
        CREATE_WALLET: { guard: ({ event }) => Boolean(event.isNew), target: "generateNewSeed" },
        RESTORE_WATCHING_ONLY_WALLET: {
          guard: ({ event }) => Boolean(event.isWatchingOnly),
          target: "restoreWatchingOnly",
        },
        RESTORE_WALLET: { guard: ({ event }) => Boolean(event.isRestore), target: "writeSeed" },
      },
    },
    generateNewSeed: { on: { CONTINUE: "loading" } },
    loading: {
      on: {
        SEED_GENERATED: {
          target: "newWallet",
          actions: assign(({ event: { payload } }) => ({ mnemonic: payload.mnemonic, seed: payload.seed })),
        },
        WALLET_CREATED: {
          target: "walletCreated",
          actions: [
            assign({ completed: true }),
            sendParent(({ context }) => outcome({ type: "WALLET_CREATED", passPhrase: context.passPhrase })),
          ],
        },
        ERROR: {
          target: "finished",
          actions: [
            assign({ completed: true }),
            sendParent(({ event }) => outcome({ type: "ERROR", error: event.payload?.error })),
          ],
        },
      },
    },
    newWallet: { on: { CONTINUE: "confirmSeed", BACK: { actions: "cancel" } } },
    confirmSeed: {
      on: {
        CONTINUE: "loading",
        VALIDATE_DATA: { target: "confirmSeed", reenter: true, actions: "merge" },
        BACK: {
          target: "newWallet",
          // the test network needs no confirmation of the seed, so it is set from the start
          actions: assign(({ context, event }) => ({
            passPhrase: "",
            error: "",
            seed: (event.isTestNet && context.seed) || [],
          })),
        },
        ERROR: "newWallet",
      },
    },
    writeSeed: {
      on: {
        CONTINUE: "loading",
        VALIDATE_DATA: { target: "writeSeed", reenter: true, actions: "merge" },
        BACK: { actions: "cancel" },
        ERROR: "finished",
      },
    },
    restoreWatchingOnly: { on: { CONTINUE: "loading" } },
    walletCreated: { type: "final" },
    finished: { type: "final" },
  },
});

export type CreateWalletRef = ActorRefFrom<typeof CreateWalletMachine>;
