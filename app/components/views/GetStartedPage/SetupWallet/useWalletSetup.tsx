/**
 * Decides for each setup step whether the open wallet needs it. Others are skipped without a notice; for the needed
 * ones, the step's screen waits for the user. A failed step shows its screen with the error.
 */

import { useSelector as useSnapshot } from "@xstate/react";
import { delay } from "es-toolkit";
import { type ReactNode, useEffect, useEffectEvent, useState } from "react";
import { renameAccountAttempt } from "#app/actions/accounts/accountNames.ts";
import { checkAllAccountsEncrypted, setAccountsPass } from "#app/actions/accounts/accountPassphrases.ts";
import { logFailure, runInBackground } from "#app/actions/core/backgroundWork.ts";
import { storeChoice } from "#app/actions/core/storeChoice.ts";
import type { SelectedVSP } from "#app/constants/config.ts";
import { CHANGE_ACCOUNT, MIXED_ACCOUNT } from "#app/constants/quelmont.ts";
import { hasReason, plainMessage } from "#app/helpers/errors.ts";
import { required } from "#app/helpers/required.ts";
import { useAccounts, useDaemonStartup } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import type { SetupWalletRef } from "#app/stateMachines/SetupWalletConfigMachine.ts";
import { WalletClosed } from "#app/store/index.ts";
import { useDispatch } from "#app/store/react.ts";
import { ProcessManagedTickets } from "./ProcessManagedTickets/ProcessManagedTickets.tsx";
import { ProcessUnmanagedTickets } from "./ProcessUnmanagedTickets/ProcessUnmanagedTickets.tsx";
import { ResendVotesToRecentlyUpdatedVSPs } from "./ResendVotesToRecentlyUpdatedVSPs/ResendVotesToRecentlyUpdatedVSPs.tsx";
import { SetAccountsPassphrase } from "./SetAccountsPassphrase/SetAccountsPassphrase.tsx";
import { SetMixedAcctPage } from "./SetMixedAcctPage/SetMixedAcctPage.tsx";

type Step = ReturnType<SetupWalletRef["getSnapshot"]>["value"];

/** Renders a step's screen, with the error of its last attempt. */
type Screen = (error: ReactNode) => ReactNode;

/** A timeout for optional checks, because a missing answer must not keep a wallet from its home screen. */
const CHECK_TIMEOUT_MS = 10_000;

/** Returns nothing if the check fails or takes too long. */
const check = <T,>(work: Promise<T>) => Promise.race([logFailure(work), delay(CHECK_TIMEOUT_MS)]);

const isManageable = ({ txInputs }: NormalizedStakeTransaction) => txInputs.length === 1;

/** The error of a step, without the daemon's technical details. */
const reasonOf = (error: unknown): ReactNode => {
  if (hasReason(error, "WRONG_PASSPHRASE")) {
    return <T id="errors.wrongPassphrase" m="Wrong private passphrase entered." />;
  }
  return plainMessage(error);
};

export const useWalletSetup = (settingUpWalletRef: SetupWalletRef) => {
  const dispatch = useDispatch();
  const startup = useDaemonStartup(["isProcessingManaged", "needsProcessManagedTickets", "unspentTickets"]);
  const { mixedAccount } = useAccounts();
  const { send } = settingUpWalletRef;
  const { value: step, context } = useSnapshot(settingUpWalletRef, (snapshot) => snapshot);
  const [shown, setShown] = useState<{ step: Step; screen: Screen }>();
  const [failed, setFailed] = useState<{ step: Step; error: unknown }>();

  /** Runs the step's work, and continues if it succeeds. */
  const finish = async (work: Promise<unknown>) => {
    setFailed(undefined);
    try {
      await work;
      send({ type: "CONTINUE" });
    } catch (error) {
      // the command that closed the wallet navigates
      if (error instanceof WalletClosed) return;
      setFailed({ step, error });
      send({ type: "ERROR", error });
    }
  };

  const { isWatchingOnly, isTrezor, isLedger } = context.selectedWallet?.value ?? {};
  /** The private keys are on a device or missing, so there is no passphrase to ask for. */
  const hasNoKeys = isWatchingOnly || isTrezor || isLedger;

  const hasTicket = (isMeant: (ticket: NormalizedStakeTransaction) => boolean) => startup.unspentTickets.some(isMeant);

  /** The screen of each step; undefined when the wallet doesn't need it. */
  const screens: Record<Step, () => Promise<Screen | undefined>> = {
    settingAccountsPass: async () => {
      const { selectedWallet, passPhrase, isCreateNewWallet, isRestoreNewWallet } = context;
      if (hasNoKeys || dispatch(checkAllAccountsEncrypted())) return undefined;
      const setPassphrase = (passphrase: string) => finish(dispatch(setAccountsPass(passphrase)));
      // also one whose creation was started in an earlier run
      const isMadeNow = isCreateNewWallet || isRestoreNewWallet || !selectedWallet?.finished;
      const isKnown = passPhrase && isMadeNow && !startup.isProcessingManaged;
      if (isKnown) await setPassphrase(passPhrase);
      return (error) => <SetAccountsPassphrase onSubmitAccountsPassphrase={setPassphrase} error={error} />;
    },
    settingMixedAccount: async () => {
      const sums = await check(startup.getCoinjoinOutputspByAcct());
      if (mixedAccount || !sums?.some(({ coinjoinSum }) => coinjoinSum > 0)) return undefined;
      const setAccounts = (mixed: number, change: number) => {
        if (!dispatch(storeChoice(() => startup.setCoinjoinCfg(mixed, change)))) return;
        runInBackground(dispatch(renameAccountAttempt(change, CHANGE_ACCOUNT)));
        runInBackground(dispatch(renameAccountAttempt(mixed, MIXED_ACCOUNT)));
        send({ type: "CONTINUE" });
      };
      const skip = () => send({ type: "CONTINUE" });
      return () => <SetMixedAcctPage coinjoinSumByAcct={sums} onSubmit={setAccounts} cancel={skip} />;
    },
    processingManagedTickets: async () => {
      if (hasNoKeys || !startup.needsProcessManagedTickets || !hasTicket(isManageable)) return undefined;
      const skip = () => {
        startup.setCanDisableProcessManaged(false);
        send({ type: "BACK" });
      };
      return (error) => (
        <ProcessManagedTickets
          onSubmit={(passphrase) => finish(startup.onProcessManagedTickets(passphrase))}
          cancel={skip}
          error={error}
        />
      );
    },
    processingUnmanagedTickets: async () => {
      const lacksFee = (ticket: NormalizedStakeTransaction) => isManageable(ticket) && ticket.feeStatus === undefined;
      if (hasNoKeys || !hasTicket(lacksFee)) return undefined;
      const process = async (passphrase: string, { host, pubkey }: SelectedVSP) => {
        const failure = await startup.onProcessUnmanagedTickets(
          passphrase,
          host,
          required(pubkey, "public key of the VSP"),
        );
        if (failure) throw failure;
      };
      return (error) => (
        <ProcessUnmanagedTickets
          onSubmit={(passphrase, vsp) => finish(process(passphrase, vsp))}
          cancel={() => send({ type: "BACK" })}
          error={error}
        />
      );
    },
    resendVotesToRecentlyUpdatedVSPs: async () => {
      const votes = startup.getNotAbstainVotes();
      if (hasNoKeys || !votes?.length) return undefined;
      const vsps = await check(startup.getRecentlyUpdatedUsedVSPs());
      if (!vsps?.length) return undefined;
      return (error) => (
        <ResendVotesToRecentlyUpdatedVSPs
          vsps={vsps}
          votes={votes}
          onSubmit={(passphrase) => finish(startup.onResendBALLOTDVoteChoices(vsps, passphrase))}
          cancel={() => send({ type: "BACK" })}
          error={error}
        />
      );
    },
    goToHomeView: async () => undefined,
  };

  const enter = useEffectEvent(async (entered: Step) => {
    if (entered === "goToHomeView") return startup.goToHome();
    const screen = await screens[entered]();
    if (screen) setShown({ step: entered, screen });
    else send({ type: "CONTINUE" });
  });
  // runs once for each step, also when an error enters the same state again
  useEffect(() => runInBackground(enter(step)), [step]);

  return shown?.step === step ? shown.screen(failed?.step === step && reasonOf(failed.error)) : undefined;
};
