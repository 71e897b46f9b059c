/**
 * Decides for each set-up step whether the open wallet needs it. One that doesn't is passed over without a word; for the
 * others the step's screen waits for the user. A step that fails shows its screen with the error.
 */
import { useSelector as useSnapshot } from "@xstate/react";
import { type ReactNode, useEffect, useEffectEvent, useState } from "react";
import { checkAllAccountsEncrypted, setAccountsPass } from "#app/actions/accountPassphrases.ts";
import { useAccounts, useDaemonStartup } from "#app/hooks/index.ts";
import type { SetupWalletRef } from "#app/stateMachines/SetupWalletConfigMachine.ts";
import { WalletClosed } from "#app/store/index.ts";
import { useDispatch } from "#app/store/react.ts";

type Screen = (error: unknown) => ReactNode;

export const useWalletSetup = (settingUpWalletRef: SetupWalletRef) => {
  const dispatch = useDispatch();
  const startup = useDaemonStartup();
  const { mixedAccount } = useAccounts();
  const { send } = settingUpWalletRef;
  const { value: state, context } = useSnapshot(settingUpWalletRef, (snapshot) => snapshot);
  const [shown, setShown] = useState<{ state: string; screen: Screen }>();
  const [failed, setFailed] = useState<{ state: string; error: unknown }>();

  const sendContinue = () => send({ type: "CONTINUE" });

  /** Runs what a step's screen was asked for. */
  const finish = async (work: () => Promise<unknown>) => {
    try {
      await work();
      sendContinue();
    } catch (error) {
      if (error instanceof WalletClosed) return;
      setFailed({ state, error });
      send({ type: "ERROR", error });
    }
  };

  /** The screen of a step that has something to do. */
  const steps: Record<typeof state, () => Promise<Screen | undefined>> = {
    settingAccountsPass: async () => {
      const { isWatchingOnly, isTrezor, isLedger } = context.selectedWallet?.value ?? {};
      if (isWatchingOnly || isTrezor || isLedger || dispatch(checkAllAccountsEncrypted())) return undefined;
      const { passPhrase, isCreateNewWallet, isRestoreNewWallet } = context;
      if (passPhrase && (isCreateNewWallet || isRestoreNewWallet) && !startup.isProcessingManaged) {
        await dispatch(setAccountsPass(passPhrase));
      }
      return undefined;
    },
    settingMixedAccount: async () => undefined,
    processingManagedTickets: async () => undefined,
    processingUnmanagedTickets: async () => undefined,
    resendVotesToRecentlyUpdatedVSPs: async () => undefined,
    goToHomeView: async () => undefined,
  };

  const enter = useEffectEvent(async (entered: typeof state) => {
    if (entered === "goToHomeView") return startup.goToHome();
    const screen = await steps[entered]();
    if (screen) setShown({ state: entered, screen });
    else sendContinue();
  });
  useEffect(() => void enter(state), [state]);
  void [mixedAccount, finish];

  return { StateComponent: shown?.state === state ? shown.screen(failed?.state === state && failed.error) : null };
};
