/**
 * Leads from the launch to the open wallet: runs the start chart, and gives each of its states a screen.
 *
 * Screens know nothing of the chart. They get callbacks, and only here do these become its events. What one opens from
 * the top links or from a tutorial's card lies over the state's own screen, while the chart goes on underneath.
 */
import { useMachine } from "@xstate/react";
import { isValidElement, type ReactElement, type ReactNode, useMemo, useState } from "react";
import type { SelectedWallet } from "#app/constants/channels.ts";
import { useDaemonStartup } from "#app/hooks/index.ts";
import * as selectors from "#app/selectors/index.ts";
import type { CreateWalletInput } from "#app/stateMachines/CreateWalletMachine.ts";
import { type GetStartedEvent, getStartedMachine } from "#app/stateMachines/getStartedMachine.ts";
import { startSteps } from "#app/stateMachines/startSteps.tsx";
import { useDispatch } from "#app/store/react.ts";
import { CreateWalletPage } from "./CreateWalletPage/index.ts";
import { GetStartedMachinePage } from "./GetStartedMachinePage/GetStartedMachinePage.tsx";
import { phaseOf } from "./GetStartedMachinePage/phases.tsx";
import { PreCreateWallet } from "./PreCreateWallet/index.ts";
import { SetupWallet } from "./SetupWallet/index.ts";
import { WalletSelectionBody } from "./WalletSelection/index.ts";

/** A failure as it can be shown: the words of an error, the whole of any other record. */
export const getError = (error: unknown): ReactNode => {
  if (!error) return undefined;
  if (isValidElement(error)) return error;
  if (error instanceof Error) return error.message;
  return typeof error === "object" ? JSON.stringify(error) : String(error);
};

/** These ask for something: nothing runs that one could wait for. */
const statesWithoutBar = new Set(["startAdvancedDaemon", "choosingWallet", "preCreateWallet"]);

/** The name of the state, without that of the state around it. */
const nameOf = (value: string | Record<string, unknown>) =>
  typeof value === "string" ? value : String(Object.values(value)[0]);

const useOverlay = () => {
  const [overlay, setOverlay] = useState<ReactElement>();
  return { overlay, show: setOverlay, close: () => setOverlay(undefined) };
};

export const useGetStarted = () => {
  const dispatch = useDispatch();
  const startup = useDaemonStartup();
  const { overlay, show, close } = useOverlay();
  const [showNavLinks, setShowNavLinks] = useState(true);
  // opens the wallet that has synchronised, once its user wants that
  const [nextStateAfterWalletLoading, holdNextState] = useState<GetStartedEvent>();
  const machine = useMemo(() => {
    const page = { holdNextState, showNavLinks: () => setShowNavLinks(true) };
    return getStartedMachine.provide({ actions: startSteps(dispatch, page) });
  }, [dispatch]);
  // no inspector may look into it: its context holds a passphrase
  const [{ context, value }, send] = useMachine(machine);
  const state = nameOf(value);

  const onShowOnboardingTutorial = (name: string) => show(<p>{name}</p>);
  void close;
  const onSendContinue = () => {
    setShowNavLinks(false);
    send({ type: "CONTINUE" });
  };
  const onSendBack = () => {
    setShowNavLinks(true);
    send({ type: "BACK" });
  };
  const onSendError = (error?: unknown) => send({ type: "ERROR", error });
  const onSendCreateWallet = (isNew?: boolean, isTrezor?: boolean, isLedger?: boolean) =>
    send({ type: "CREATE_WALLET", isNew, isTrezor, isLedger });
  const submitChosenWallet = (choice: { selectedWallet: SelectedWallet; error?: unknown }) =>
    send({ type: "SUBMIT_CHOOSE_WALLET", ...choice });
  const onShowCreateWallet = (input: CreateWalletInput) => send({ type: "SHOW_CREATE_WALLET", ...input });

  const onContinueOpeningWallet = () => {
    send(nextStateAfterWalletLoading ?? { type: "SHOW_SETTING_UP_WALLET" });
    holdNextState(undefined);
  };
  const onSaveAndContinueOpeningWallet = (autoOpen: boolean) => {
    startup.setAutoWalletLaunching(autoOpen);
    onContinueOpeningWallet();
  };
  const onCancelLoadingWallet = async () => {
    await startup.onCloseWallet();
    // it stays open where the exchange has still to do with it
    const isOpen = dispatch((_dispatch, getState) => Boolean(selectors.getSelectedWallet(getState())));
    if (!isOpen) send({ type: "CANCEL_SYNCING_WALLET" });
  };

  const screenOf = (): ReactNode => {
    switch (state) {
      case "choosingWallet":
        return <WalletSelectionBody {...{ onSendCreateWallet, submitChosenWallet, onShowOnboardingTutorial }} />;
      case "preCreateWallet":
        return (
          <PreCreateWallet
            {...{ onShowCreateWallet, onSendContinue, onSendBack, onSendError }}
            isCreateNewWallet={context.isCreateNewWallet}
            isTrezor={context.isTrezor}
            isLedger={context.isLedger}
          />
        );
      default:
        return null;
    }
  };

  const pageOf = (): ReactNode => {
    if (context.createWalletRef) {
      return (
        <CreateWalletPage
          createWalletRef={context.createWalletRef}
          isTestNet={startup.isTestNet}
          onSendBack={onSendBack}
        />
      );
    }
    if (context.settingUpWalletRef) {
      return <SetupWallet settingUpWalletRef={context.settingUpWalletRef} NavlinkComponent={overlay} />;
    }
    return (
      <GetStartedMachinePage
        {...phaseOf(state, startup)}
        {...{ onCancelLoadingWallet, onContinueOpeningWallet, onSaveAndContinueOpeningWallet }}
        nextStateAfterWalletLoading={nextStateAfterWalletLoading}
        StateComponent={overlay ?? screenOf()}
        error={getError(context.error)}
        availableWalletsError={getError(context.availableWalletsError)}
        daemonWarning={startup.daemonWarning}
        showLoaderBar={!statesWithoutBar.has(state)}
      />
    );
  };

  return {
    updateAvailable: startup.updateAvailable,
    isTestNet: startup.isTestNet,
    PageComponent: pageOf(),
    showNavLinks,
    onShowLogs: () => {},
    onShowSettings: () => {},
    onShowTutorial: () => {},
    onShowReleaseNotes: () => {},
  };
};
