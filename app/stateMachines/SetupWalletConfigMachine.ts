/**
 * The state machine for the setup steps between opening a wallet and its home screen. The setup screen handles each
 * state, skips the steps that do not apply, and opens the home screen in the last one.
 */
import { type ActorRefFrom, assign, setup } from "xstate";
import type { SelectedWallet } from "#app/constants/channels.ts";

export type SetupWalletInput = {
  selectedWallet?: SelectedWallet;
  /** the wallet was created in this run */
  isCreateNewWallet?: boolean;
  isRestoreNewWallet?: boolean;
  /** entered in this run */
  passPhrase?: string;
  isWatchingOnly?: boolean;
  isTrezor?: boolean;
  isLedger?: boolean;
};

type SetupWalletContext = SetupWalletInput & { error?: unknown };

export type SetupWalletEvent = { type: "CONTINUE" } | { type: "BACK" } | { type: "ERROR"; error?: unknown };

const machine = setup({
  types: {
    context: {} as SetupWalletContext,
    events: {} as SetupWalletEvent,
    input: {} as SetupWalletInput,
  },
  actions: {
    /** the error of the current step, reset by the next one */
    keepError: assign(({ event }) => ({ error: event.type === "ERROR" ? event.error : undefined })),
  },
});

/** A step that the user may skip. */
const skippable = <State extends string>(state: State, next: string) => ({
  on: {
    CONTINUE: { target: next, actions: "keepError" as const },
    BACK: { target: next, actions: "keepError" as const },
    ERROR: { target: state, reenter: true, actions: "keepError" as const },
  },
});

export const SetupWalletConfigMachine = machine.createMachine({
  id: "setupWallet",
  context: ({ input }) => ({ ...input }),
  initial: "settingAccountsPass",
  states: {
    settingAccountsPass: {
      on: { CONTINUE: "settingMixedAccount", ERROR: { target: "settingAccountsPass", reenter: true } },
    },
    settingMixedAccount: { on: { CONTINUE: "processingManagedTickets" } },
    processingManagedTickets: skippable("processingManagedTickets", "processingUnmanagedTickets"),
    processingUnmanagedTickets: skippable("processingUnmanagedTickets", "resendVotesToRecentlyUpdatedVSPs"),
    resendVotesToRecentlyUpdatedVSPs: skippable("resendVotesToRecentlyUpdatedVSPs", "goToHomeView"),
    goToHomeView: {},
  },
});

export type SetupWalletRef = ActorRefFrom<typeof SetupWalletConfigMachine>;
