/**
 * Runs the start's state machine, from the launch to the open wallet, and provides a screen for each of its states.
 *
 * Screens don't know the state machine: they get callbacks, which are converted to events only here. Screens that the
 * user opens from the top links or a tutorial's card are shown over the state's own screen, while the state machine
 * continues.
 */

import { useMachine } from "@xstate/react";
import { type ReactElement, type ReactNode, useMemo, useRef, useState } from "react";
import { Overlay, Step } from "#app/components/layout/Step/Step.tsx";
import { lazyComponent } from "#app/components/lazyComponent.tsx";
import type { TutorialName } from "#app/components/views/SettingsPage/TutorialsTab/helpers/index.ts";
import type { SelectedWallet } from "#app/constants/channels.ts";
import { errorContent } from "#app/helpers/errors.ts";
import { useDaemonStartup } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import type { CreateWalletInput } from "#app/stateMachines/CreateWalletMachine.ts";
import { getStartedMachine } from "#app/stateMachines/getStartedMachine.ts";
import { startSteps } from "#app/stateMachines/startSteps.tsx";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { GetStartedMachinePage } from "./GetStartedMachinePage/GetStartedMachinePage.tsx";
import { Overlaid } from "./helpers/Overlaid/Overlaid.tsx";
import { useTopOfPage } from "./hooks/useTopOfPage.ts";
import { LoadingPage } from "./LoadingPage/index.ts";
import { phaseOf, phaseValues } from "./phases.tsx";

// the first render shows the loading page
const AdvancedStartupBody = lazyComponent(async () => (await import("./AdvancedStartup/index.ts")).AdvancedStartupBody);
/**
 * Each import stands inside its function, so that rendering the loading page does not depend on
 * these modules. The function also picks the named export out of the loaded module.
 */
const CreateWalletPage = lazyComponent(async () => (await import("./CreateWalletPage/index.ts")).CreateWalletPage);
const DiscoverAccounts = lazyComponent(async () => (await import("./OpenWallet/index.ts")).DiscoverAccounts);
const Logs = lazyComponent(async () => (await import("./Logs/index.ts")).Logs);
const OnboardingTutorialPage = lazyComponent(
  async () => (await import("./OnboardingTutorialPage/index.ts")).OnboardingTutorialPage,
);
const OpenWallet = lazyComponent(async () => (await import("./OpenWallet/index.ts")).OpenWallet);
const PreCreateWallet = lazyComponent(
  async () => (await import("./PreCreateWallet/PreCreateWallet.tsx")).PreCreateWallet,
);
const ReleaseNotes = lazyComponent(async () => (await import("./ReleaseNotes/index.ts")).ReleaseNotes);
const Settings = lazyComponent(async () => (await import("./Settings/index.ts")).Settings);
const SetupWallet = lazyComponent(async () => (await import("./SetupWallet/index.ts")).SetupWallet);
const TutorialPage = lazyComponent(async () => (await import("./TutorialPage/index.ts")).TutorialPage);
const WalletSelectionBody = lazyComponent(async () => (await import("./WalletSelection/index.ts")).WalletSelectionBody);

/** The state's name without that of its parent state. */
const nameOf = (value: string | Record<string, unknown>) =>
  typeof value === "string" ? value : String(Object.values(value)[0]);

/**
 * Holds at most one screen: showing another replaces the one that is open, and closing leaves the
 * state's own screen. The state machine is not told of either.
 */
const useOverlay = () => {
  const [overlay, setOverlay] = useState<ReactElement>();
  // Counts the openings to give each Overlay a new key, so React mounts it afresh even if the same
  // screen is opened twice in a row. It is a ref because a change of the number alone needs no
  // render.
  const openings = useRef(0);
  const close = () => setOverlay(undefined);
  const show = (screen: ReactElement) =>
    setOverlay(
      <Overlay key={openings.current++} onClose={close}>
        {screen}
      </Overlay>,
    );
  return { overlay, show, close };
};

export const useGetStarted = () => {
  const dispatch = useDispatch();
  // phaseValues is spread into the list because phaseOf reads these flags from `startup` further
  // down.
  const startup = useDaemonStartup([
    "updateAvailable",
    "isTestNet",
    "isAdvancedDaemon",
    "daemonWarning",
    ...phaseValues,
  ]);
  // An empty list counts as read; only undefined means that the wallets are not known yet.
  const isListRead = useSelector((state) => state.daemon.availableWallets !== undefined);
  const { overlay, show, close } = useOverlay();
  // Continuing hides the links and going back shows them. The state machine's actions can show
  // them as well, through the `page` object below.
  const [showNavLinks, setShowNavLinks] = useState(true);
  // Memoised so that useMachine gets the same machine at each render. `dispatch` is the only
  // dependency, as React keeps the state setter the same.
  const machine = useMemo(() => {
    const page = { showNavLinks: () => setShowNavLinks(true) };
    return getStartedMachine.provide({ actions: startSteps(dispatch, page) });
  }, [dispatch]);
  // never attach an inspector: the context contains a passphrase
  const [{ context, value }, send] = useMachine(machine);
  const state = nameOf(value);
  // An open overlay takes the place of the state's name. Opening or closing one therefore scrolls
  // up, while a state change behind it does not disturb the reader, because the overlay's element
  // stays the same.
  useTopOfPage(overlay ?? state);
  // the user is asked once, unless it was wrong
  const isAskingAgain = state === "walletDiscoverAccountsPassInput" && Boolean(context.passPhrase);

  const onShowLogs = () => show(<Logs onSendBack={close} />);
  const onShowSettings = () => show(<Settings onSendBack={close} />);
  const onShowReleaseNotes = () => show(<ReleaseNotes onSendBack={close} />);
  const onShowTutorial = () => show(<TutorialPage onSendBack={close} />);
  const onShowOnboardingTutorial = (name: TutorialName) =>
    show(<OnboardingTutorialPage currentTutorial={name} goBackHistory={close} />);

  const onSendContinue = () => {
    setShowNavLinks(false);
    send({ type: "CONTINUE" });
  };
  // Besides the screens' back buttons, this serves for giving up a node and for leaving the
  // creation of a wallet, so the links reappear in each of these cases.
  const onSendBack = () => {
    setShowNavLinks(true);
    send({ type: "BACK" });
  };
  const onSendError = (error?: unknown) => send({ type: "ERROR", error });
  const onSendCreateWallet = (isNew?: boolean, isTrezor?: boolean, isLedger?: boolean) =>
    send({ type: "CREATE_WALLET", isNew, isTrezor, isLedger });
  // An error that came with the choice is passed on in the same event, so the state machine
  // decides what follows from it.
  const submitChosenWallet = (choice: { selectedWallet: SelectedWallet; error?: unknown }) =>
    send({ type: "SUBMIT_CHOOSE_WALLET", ...choice });
  const onShowCreateWallet = (input: CreateWalletInput) => send({ type: "SHOW_CREATE_WALLET", ...input });

  const onContinueOpeningWallet = () => send({ type: "SHOW_SETTING_UP_WALLET" });
  // The setting is handed over before the event, as the event may already replace the screen that
  // offered it.
  const onSaveAndContinueOpeningWallet = (autoOpen: boolean) => {
    startup.setAutoWalletLaunching(autoOpen);
    onContinueOpeningWallet();
  };
  // The closing is awaited before the store is asked. The thunk reads the store's current state; a
  // value selected during the render would still be the one from before the closing.
  const onCancelLoadingWallet = async () => {
    await startup.onCloseWallet();
    // it stays open if the exchange still needs it
    const isOpen = dispatch((_dispatch, getState) => Boolean(selectors.getSelectedWallet(getState())));
    // If the wallet is still open, the event is left out, and the state machine does not take the
    // synchronisation as cancelled.
    if (!isOpen) send({ type: "CANCEL_SYNCING_WALLET" });
  };

  /** In advanced mode the user can choose another node instead of waiting, which may take hours. */
  const canGiveUpNode = startup.isAdvancedDaemon && /^(starting|connecting|syncing)Daemon$/.test(state);

  // The same element serves as the screen for states without one of their own and as the loading
  // page within SetupWallet.
  const loadingPage = <LoadingPage onShowOnboardingTutorial={onShowOnboardingTutorial} />;
  // Chooses the screen by the state alone. Null leaves the place empty, but the page around it is
  // still drawn with its error and bar.
  const screenOf = (): ReactNode => {
    switch (state) {
      case "startAdvancedDaemon":
        return (
          <AdvancedStartupBody
            submitRemoteCredentials={(remoteCredentials) => send({ type: "SUBMIT_REMOTE", remoteCredentials })}
            submitAppdata={(appdata) => send({ type: "SUBMIT_APPDATA", appdata })}
            onStartDaemon={() => send({ type: "CONTINUE" })}
          />
        );
      // An error also ends the waiting: the list may then stay undefined, and an empty place would
      // leave the user without anything to choose.
      case "choosingWallet":
        // before the list has loaded, it would seem that there are no wallets
        if (!isListRead && !context.availableWalletsError) return null;
        return <WalletSelectionBody {...{ onSendCreateWallet, submitChosenWallet, onShowOnboardingTutorial }} />;
      case "preCreateWallet":
        return (
          <PreCreateWallet
            {...{ onShowCreateWallet, onSendContinue, onSendBack, onSendError }}
            unfinishedWallet={context.unfinishedWallet}
            isCreateNewWallet={context.isCreateNewWallet}
            isTrezor={context.isTrezor}
            isLedger={context.isLedger}
          />
        );
      // The screen opens the wallet through `startup` and reports the outcome by callbacks: it
      // continues, fails, or asks for the passphrase that the discovery of accounts needs.
      case "walletPubpassInput":
        return (
          <OpenWallet
            onOpenWallet={startup.onOpenWallet}
            onSendContinue={onSendContinue}
            onSendError={onSendError}
            onSendDiscoverAccountsPassInput={() => send({ type: "WALLET_DISCOVERACCOUNTS_PASS" })}
          />
        );
      // The passphrase goes into the event and from there to the context. If this state is reached
      // while the context has one, isAskingAgain makes the page say that it was wrong.
      case "walletDiscoverAccountsPassInput":
        return <DiscoverAccounts onSendSetPassphrase={(passPhrase) => send({ type: "SETPASSPHRASE", passPhrase })} />;
      // No screen of their own: the message of a daemon error comes from context.error, which the
      // surrounding page receives.
      case "preStart":
      case "daemonError":
        return null;
      // Takes in the states in which the user just waits, such as syncingDaemon, startingWallet
      // and syncingRPC.
      default:
        return loadingPage;
    }
  };

  // The context supplies isTrezor and isLedger, which matter only in preCreateWallet.
  const phase = phaseOf(state, startup, context);
  // The order decides: a running creation comes before the setup of a wallet, and both replace the
  // usual page with its error and warning.
  const pageOf = (): ReactNode => {
    // This page gets no overlay, which is why the result also hides the links while the reference
    // is set; a screen opened from them would not appear.
    if (context.createWalletRef) {
      return (
        <CreateWalletPage
          createWalletRef={context.createWalletRef}
          isTestNet={startup.isTestNet}
          onSendBack={onSendBack}
        />
      );
    }
    // The overlay is handed over as a prop, because this branch does not use Overlaid, which shows
    // it on the usual page.
    if (context.settingUpWalletRef) {
      return (
        <SetupWallet
          settingUpWalletRef={context.settingUpWalletRef}
          NavlinkComponent={overlay}
          LoadingPageComponent={loadingPage}
          onCancelLoadingWallet={onCancelLoadingWallet}
        />
      );
    }
    // The phase is spread first, so the props named after it would win over a field of the same
    // name.
    return (
      <GetStartedMachinePage
        {...phase}
        {...{ onCancelLoadingWallet, onContinueOpeningWallet, onSaveAndContinueOpeningWallet }}
        isWalletSynced={context.isSynced}
        StateComponent={
          <Overlaid overlay={overlay}>
            <Step name={state}>{screenOf()}</Step>
          </Overlaid>
        }
        error={
          isAskingAgain ? (
            <T id="errors.wrongPassphrase" m="Wrong private passphrase entered." />
          ) : (
            errorContent(context.error)
          )
        }
        availableWalletsError={state === "choosingWallet" && errorContent(context.availableWalletsError)}
        daemonWarning={startup.daemonWarning}
        onGiveUpNode={canGiveUpNode ? onSendBack : undefined}
      />
    );
  };

  // PageComponent is a finished element, not a component, and is placed as it is. For hasLoaderBar
  // a phase without showLoaderBar counts as true, so just `nothing` and a running creation hide
  // the bar.
  return {
    updateAvailable: startup.updateAvailable,
    isTestNet: startup.isTestNet,
    PageComponent: pageOf(),
    hasLoaderBar: !context.createWalletRef && phase.showLoaderBar !== false,
    // hidden during a creation, which the linked screens would interrupt
    showNavLinks: showNavLinks && !context.createWalletRef,
    onShowLogs,
    onShowSettings,
    onShowTutorial,
    onShowReleaseNotes,
  };
};
