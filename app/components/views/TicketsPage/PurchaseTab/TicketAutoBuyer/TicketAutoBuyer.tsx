/*
 * Renders the auto-buyer's switch, title, settings button and dialog. One hook call in the outer
 * component holds the state, and its result is spread into the switch and the dialog. A start has
 * two steps: `onValidate` finds a VSP, then `onStartAutoBuyer` uses it with the passphrase. If the
 * first step finds none, the settings dialog opens instead.
 */
import { AutoBuyerPassphraseModalSwitch, AutoBuyerSwitch, InvisibleButton } from "#app/components/buttons/index.ts";
import { AutoBuyerSettingsModal } from "#app/components/modals/index.ts";
import { Balance, Subtitle, WatchOnlyWarnNotification } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./TicketAutoBuyer.module.css";
import { useTicketAutoBuyer } from "./useTicketAutoBuyer.ts";

type AutoBuyer = ReturnType<typeof useTicketAutoBuyer>;

/** The auto-buyer's settings, shown before the passphrase is entered. */
const Confirmation = ({ balanceToMaintain, vspHost }: Pick<AutoBuyer, "balanceToMaintain" | "vspHost">) => (
  <>
    <div className={styles.orangeWarning}>
      <T id="vsp.tickets.startAutoBuyerConfirmation.attention" m="Attention!" />
    </div>
    <T
      id="vsp.tickets.startAutoBuyerConfirmation.description"
      m="Quelmont must remain running for tickets to be automatically purchased."
    />
    <div className={styles.confirmLabel}>
      <T id="vsp.autobuyer.modal.balanceToMaintain" m="Balance To Maintain" />:{" "}
      <Balance flat amount={balanceToMaintain?.atomValue} classNameWrapper={styles.confirmValue} />
    </div>
    <div className={styles.confirmLabel}>
      <T id="vsp.autobuyer.modal.stakepool" m="VSP" />: <span className={styles.confirmValue}>{vspHost}</span>
    </div>
  </>
);

/** A single switch for every state, so that it keeps the focus. */
const Switch = (autoBuyer: AutoBuyer) => {
  const { isRunning, isWatchingOnly, getRunningIndicator, isSettingsModalVisible } = autoBuyer;
  // A watching-only wallet has no private keys to sign a purchase with, so this branch passes no
  // handler for starting or stopping.
  if (isWatchingOnly) {
    return (
      <WatchOnlyWarnNotification isActive>
        <AutoBuyerSwitch disabled />
      </WatchOnlyWarnNotification>
    );
  }
  // The two states swap their handlers: a running buyer gets `onClick` to stop, a stopped one gets
  // `onValidate`. `disabled` requires `!isRunning`, so a running buyer can still be turned off
  // while `getRunningIndicator` is true. Only `onValidate` sets `isValidationInProgress`, so a
  // lookup that began with a save in the dialog does not show as loading here. An empty passphrase
  // starts nothing.
  return (
    <AutoBuyerPassphraseModalSwitch
      enabled={isRunning}
      disabled={!isRunning && getRunningIndicator}
      disabledText={
        <T
          id="tickets.autobuyer.running"
          m="Privacy Mixer or Purchase Ticket Attempt running, please shut them off before starting autobuyer."
        />
      }
      tooltipClassName={styles.disabledTooltip}
      loading={!isSettingsModalVisible && autoBuyer.isValidationInProgress && autoBuyer.isGetVSPAttempt}
      modalTitle={<T id="vsp.tickets.startAutoBuyerConfirmation" m="Start Ticket Buyer Confirmation" />}
      modalDescription={<Confirmation {...autoBuyer} />}
      // stopping needs no confirmation
      onClick={isRunning ? autoBuyer.onStopAutoBuyer : undefined}
      isValid={!isRunning}
      onValidate={isRunning ? undefined : autoBuyer.onValidate}
      onSubmit={(passphrase) => passphrase && autoBuyer.onStartAutoBuyer(passphrase)}
    />
  );
};

/** Buys tickets automatically as long as the account's balance is above the limit. */
export const TicketAutoBuyer = () => {
  // Called once and handed down: a second call in `Switch` would have its own state, and settings
  // edited in the dialog would not reach the start.
  const autoBuyer = useTicketAutoBuyer();
  // The dialog's explicit props stand after the spread, so they win over a property of the same
  // name. The settings button is off during a run and during a VSP lookup.
  return (
    <div className={styles.wrapper}>
      <div>
        <Switch {...autoBuyer} />
      </div>
      <Subtitle title={<T id="vsp.autobuyer.subtitle" m="Automatic Ticket Purchases" />} className={styles.subtitle} />
      <InvisibleButton
        className={styles.settingsButton}
        ariaLabel="Ticket Autobuyer Settings"
        disabled={autoBuyer.isRunning || autoBuyer.isGetVSPAttempt}
        onClick={autoBuyer.showSettingsModal}
      />
      <AutoBuyerSettingsModal
        {...autoBuyer}
        show={autoBuyer.isSettingsModalVisible}
        onSubmit={autoBuyer.onSaveAutoBuyerSettings}
        onCancelModal={autoBuyer.hideSettingsModal}
      />
    </div>
  );
};
