/*
 * Draws the page for starting the node from the state that useConnectPage returns. The creation
 * warning takes the place of the whole form until it is accepted. The form then has the settings
 * and the launch button, with the progress of the start below: a message for the stage, a bar
 * while pruning and the last line of the log. The parts get their values by spreading the hook's
 * result, so its names have to match their props.
 */
import { CvUiButton, CvUiPassphraseModalButton } from "#app/components/buttons/index.ts";
import { LinearProgressSmall } from "#app/components/indicators/index.ts";
import { StandaloneHeader, StandalonePage } from "#app/components/layout/index.ts";
import { LN_ICON } from "#app/constants/quelmont.ts";
import { Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Actions, Column, Panel } from "../Frame/Frame.tsx";
import { AutopilotSwitch } from "./AutopilotSwitch/AutopilotSwitch.tsx";
import styles from "./ConnectPage.module.css";
import { CreateLNWallet } from "./CreateLNWallet/CreateLNWallet.tsx";
import { CreationWarning } from "./CreationWarning/CreationWarning.tsx";
import { stageMsgs } from "./stageMsgs.tsx";
import { useConnectPage } from "./useConnectPage.ts";

/**
 * The header for as long as no Lightning wallet exists; afterwards ConnectPageHeader takes over.
 */
const CreateLNWalletHeader = () => (
  <StandaloneHeader
    title={<T id="ln.createLNWalletPage.title" m="Lightning Transactions" />}
    description={<T id="ln.createLNWalletPage.description" m="Start, unlock and connect to the tavlnd wallet." />}
    iconType={LN_ICON}
  />
);

const ConnectPageHeader = () => (
  <StandaloneHeader
    title={<T id="ln.connectPage.title" m="Start Lightning Wallet" />}
    description={<T id="ln.connectPage.description" m="Start, unlock and connect to the tavlnd wallet." />}
    iconType={LN_ICON}
  />
);

/**
 * One element for both forms of the launch button, so that the label stays the same when the
 * button becomes disabled.
 */
const launch = <T id="ln.connectPage.launchBtn" m="Start and Unlock LN Wallet" />;

/**
 * Derived from the hook's result, so that the page can be spread into the button and a change of a
 * type there is noticed here.
 */
type LaunchProps = Pick<ReturnType<typeof useConnectPage>, "runningIndicator" | "startAttempt" | "onLaunch">;

/**
 * While runningIndicator is set, this is a plain disabled button with a tooltip that tells why, so
 * the modal for the passphrase cannot be opened. Otherwise the passphrase from the modal goes to
 * onLaunch, and an empty one does nothing. During an attempt to start, both forms are disabled and
 * show as loading.
 */
const LaunchButton = ({ runningIndicator, startAttempt, onLaunch }: LaunchProps) =>
  runningIndicator ? (
    <Tooltip
      contentClassName={styles.disabledTooltip}
      content={
        <T
          id="ln.connectPage.disabled.unlockWalletModal"
          m="Privacy Mixer, Autobuyer or Purchase Ticket Attempt running, please shut them off before unlock LN Wallet."
        />
      }
    >
      <CvUiButton disabled loading={startAttempt}>
        {launch}
      </CvUiButton>
    </Tooltip>
  ) : (
    <CvUiPassphraseModalButton
      modalTitle={<T id="ln.connectPage.running" m="Unlock LN Wallet" />}
      buttonLabel={launch}
      disabled={startAttempt}
      loading={startAttempt}
      onSubmit={(passphrase) => passphrase && onLaunch(passphrase)}
    />
  );

/**
 * Starts the Lightning node. Before the first start, the user has to accept a warning and choose the node's account.
 */
export const ConnectPage = () => {
  const page = useConnectPage();
  // The bar shows while the height differs from the target. With a start of 100, a target of 500
  // and a height of 300 it is half full; at 500 it disappears. It is also absent when both values
  // are undefined.
  const { lightningWalletExists, startupStage, routerPruneStart, routerPruneHeight, routerPruneTarget } = page;
  // The element with the role "status" is rendered even without a stage, because screen readers
  // announce changes inside a live region more reliably when it already exists.
  return (
    <StandalonePage header={lightningWalletExists ? <ConnectPageHeader /> : <CreateLNWalletHeader />}>
      {page.displayCreationWarning ? (
        <CreationWarning onAcceptCreationWarning={page.onAcceptCreationWarning} />
      ) : (
        <Column>
          <Panel>
            {!lightningWalletExists && <CreateLNWallet {...page} />}
            <AutopilotSwitch autopilotEnabled={page.autopilotEnabled} onChange={page.onChangeEnableAutopilot} />
            <Actions>
              <LaunchButton {...page} />
            </Actions>
          </Panel>
          <div role="status">{startupStage && stageMsgs[startupStage]}</div>
          {routerPruneTarget !== routerPruneHeight && (
            <LinearProgressSmall
              min={routerPruneStart}
              max={routerPruneTarget}
              value={routerPruneHeight}
              className={styles.linearProgress}
            />
          )}
          <div className={styles.logLine}>{page.lastLogLine}</div>
        </Column>
      )}
    </StandalonePage>
  );
};
