/*
 * Lays out the controls of a mixer that has its accounts: status and balances, a form that sends
 * coins to the unmixed account, the permission to spend unmixed coins, and the log. Privacy calls
 * usePrivacy once and spreads the result into PrivacyContent, which hands it down, so these parts
 * draw from the same state. Whether the log is open is kept at the top, because both the start
 * button and the log itself change it.
 */
import { useState } from "react";
import { InfoDocModalButton, MixerSettingsIconButton } from "#app/components/buttons/index.ts";
import { SendFromUnmixedAccountModal } from "#app/components/modals/index.ts";
import { Balance, Log, SendTransaction, Subtitle } from "#app/components/shared/index.ts";
import { Checkbox, classNames } from "#app/du-do/index.ts";
import { useService } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import { useMixerLog, type usePrivacy } from "../hooks/usePrivacy.ts";
import { SendOutputRow } from "../SendOutputRow/SendOutputRow.tsx";
import { MixerError } from "./MixerError.tsx";
import styles from "./PrivacyContent.module.css";
import sendStyles from "./SendToUnmixed.module.css";
import { StartButton } from "./StartButton.tsx";

/**
 * Derived from the hook, so a value added there reaches MixerArea and StartButton without a second
 * list of properties.
 */
export type PrivacyContentProps = ReturnType<typeof usePrivacy>;

/** The mixer's controls and status. */
export const PrivacyContent = (props: PrivacyContentProps) => {
  // Until there is a wallet service, only the form for sending is left out; the mixer's controls
  // and the log are still drawn.
  const { walletService } = useService();
  const logs = useMixerLog();
  // Closed at first and opened by starting the mixer. Only the user closes it again, so it stays
  // open when the mixer stops or fails.
  const [isLogShown, setLogShown] = useState(false);
  // The form's receiver is fixed to the change account, with its selection disabled. The same
  // account is passed in filterFromAccounts, to keep it from being the source as well.
  return (
    <div className={styles.privacyContent}>
      <Subtitle title={<T id="privacy.coinMixer" m="Braidmix" />} className={styles.contentTitleButtonsArea}>
        <InfoDocModalButton document="MixerIntroduction" draggable />
      </Subtitle>
      <MixerArea {...props} onStart={() => setLogShown(true)} />
      {walletService && (
        <div className={styles.sendToUnmixedAccount}>
          <h3 className={styles.title}>
            <T id="privacy.sendToUnmixedAccount.title" m="Send to Unmixed Account" />
          </h3>
          <SendTransaction
            onlySendSelfAllowed
            receiveAccountsSelectDisabled
            hideDetails
            receiveAccount={props.changeAccount ?? undefined}
            spendingAccount={props.defaultSpendingAccountDisregardMixedAccount}
            filterFromAccounts={props.changeAccount ? [props.changeAccount] : undefined}
            sendButtonLabel={<T id="send.sendToSelfBtn" m="Send to Self" />}
            SendOutputRow={SendOutputRow}
            styles={sendStyles}
          />
        </div>
      )}
      <UnmixedSpending {...props} />
      <Log
        title={<T id="privacy.logs" m="Logs" />}
        log={logs}
        expanded={isLogShown}
        onShowLog={() => setLogShown(true)}
        onHideLog={() => setLogShown(false)}
      />
    </div>
  );
};

/**
 * The auto-buyer is checked before the mixer here and in StartButton, and the two must agree. With
 * both running, the status says "Autobuyer is running" beside the button "Stop Auto Buyer".
 */
const MixerArea = ({ onStart, ...props }: PrivacyContentProps & { onStart: () => void }) => {
  const { accountMixerRunning, isAutoBuyerRunning, isMixerDisabled, accountMixerError } = props;
  // in a wallet with a mixer, the auto-buyer mixes as well
  const running = (isAutoBuyerRunning || accountMixerRunning) && styles.running;
  // The class in running marks both the status and the arrows between the balances. A disabled
  // mixer shows up twice too, as an alert at the unmixed balance and as a disabled start button.
  // The error is turned into a boolean first, because React would draw a value such as 0 as text.
  return (
    <div className={styles.mixerArea}>
      <div className={classNames(styles.mixerStatus, running)} role="status">
        {isAutoBuyerRunning ? (
          <T id="privacy.autobuyerRunning" m="Autobuyer is running" />
        ) : accountMixerRunning ? (
          <T id="privacy.mixersIsRunning" m="Mixer is running" />
        ) : (
          <T id="privacy.mixerIsNotRunning" m="Mixer is not running" />
        )}
      </div>
      <MixerSettingsIconButton className={styles.mixerSettingsIconButton} />
      <div className={styles.balanceRow}>
        <div
          className={classNames(styles.balanceContainer, styles.unmixedAccount, isMixerDisabled && styles.balanceError)}
        >
          {isMixerDisabled && <span className={styles.alertIcon} />}
          <Balance flat amount={props.changeAccountSpendableBalance} />
          <div className={styles.balanceLabel}>
            <T id="privacy.label.unmixed.balance" m="Unmixed Balance" />
          </div>
        </div>
        <div className={classNames(styles.privacyArrows, running)} />
        <div className={classNames(styles.balanceContainer, styles.mixedAccount)}>
          <Balance flat amount={props.mixedAccountSpendableBalance} />
          <div className={styles.balanceLabel}>
            <T id="privacy.label.mixed.balance" m="Mixed Balance" />
          </div>
        </div>
        <div className={styles.startButtonContrainer}>
          <StartButton {...props} onStart={onStart} />
        </div>
      </div>
      {Boolean(accountMixerError) && (
        <div className={styles.error} role="alert">
          <MixerError error={accountMixerError} />
        </div>
      )}
    </div>
  );
};

/** Revoking the permission takes effect at once, granting it only after a warning. */
const UnmixedSpending = ({
  allowSendFromUnmixed,
  toggleAllowSendFromUnmixed,
}: Pick<PrivacyContentProps, "allowSendFromUnmixed" | "toggleAllowSendFromUnmixed">) => {
  // Concerns just the dialog. The checkbox follows allowSendFromUnmixed, so it stays unticked
  // while the warning is open and after it was cancelled.
  const [isWarningShown, setWarningShown] = useState(false);
  return (
    <>
      <Checkbox
        id="privacyCheckbox"
        label={<T id="privacy.allowSendingFromUnmixedAccount" m="Allow sending from unmixed accounts" />}
        checked={allowSendFromUnmixed}
        onChange={() => (allowSendFromUnmixed ? toggleAllowSendFromUnmixed() : setWarningShown(true))}
      />
      <SendFromUnmixedAccountModal
        show={isWarningShown}
        onSubmit={() => {
          // This is a switch, not a setter. It grants the permission because the dialog is opened
          // only while the permission is off; opened at another time, it would revoke it.
          toggleAllowSendFromUnmixed();
          // The dialog stays mounted and is controlled by show, so submitting has to close it
          // here.
          setWarningShown(false);
        }}
        onCancelModal={() => setWarningShown(false)}
      />
    </>
  );
};
