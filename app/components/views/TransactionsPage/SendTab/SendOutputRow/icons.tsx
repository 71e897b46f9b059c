/** What a row offers beside its fields. */
import type { ReactNode } from "react";
import type { SendOutputRowProps } from "#app/components/shared/SendTransaction/index.ts";
import { ButtonIcon, classNames, Icon, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./SendOutputRow.module.css";

type ModeProps = {
  /** What a press does now. */
  title: string;
  tooltip: ReactNode;
  tooltipClassName?: string;
  /** Its drawing while the mode is off comes from the theme. */
  className?: string;
  isOn?: boolean;
  disabled?: boolean;
  onClick?: () => void;
};

/** Turns a mode on and off. It stays one and the same button, so that the keyboard stays on it. */
const ModeButton = ({ title, tooltip, tooltipClassName, className, isOn, disabled, onClick }: ModeProps) => (
  <Tooltip contentClassName={tooltipClassName} content={tooltip}>
    <button
      type="button"
      aria-label={title}
      className={classNames(styles.mode, isOn ? styles.cancel : className)}
      disabled={disabled}
      onClick={() => onClick?.()}
    >
      {isOn && <Icon type="cancel" width={14} strokeWidth={2} />}
    </button>
  </Tooltip>
);

export const SendAllFundsIcon = ({ outputs, isSendAll, onShowSendAll, onHideSendAll }: SendOutputRowProps) => {
  const off = { title: "Send all funds", className: styles.sendMax, tooltipClassName: styles.tooltipSendAll };
  if (outputs.length > 1) {
    return (
      <ModeButton
        {...off}
        disabled
        tooltipClassName={styles.tooltipSendAllDisabled}
        tooltip={<T id="sendtab.sendAllTitle.disabled" m="Send all funds from selected account - Disabled" />}
      />
    );
  }
  return isSendAll ? (
    <ModeButton
      isOn
      title="Cancel sending all funds"
      tooltip={<T id="sendtab.cancelSendAllTitle" m="Cancel sending all funds" />}
      tooltipClassName={styles.tooltipSendAll}
      onClick={onHideSendAll}
    />
  ) : (
    <ModeButton
      {...off}
      tooltip={<T id="sendtab.sendAllTitle" m="Send all funds from selected account" />}
      onClick={onShowSendAll}
    />
  );
};

export const SendSelfIcon = ({ isSendSelf, onShowSendSelf, onShowSendOthers }: SendOutputRowProps) =>
  isSendSelf ? (
    <ModeButton
      isOn
      title="Send funds to another wallet"
      tooltip={<T id="sendtab.sendOthersTitle" m="Send funds to another wallet" />}
      tooltipClassName={styles.tooltipSendToSelf}
      onClick={onShowSendOthers}
    />
  ) : (
    <ModeButton
      title="Send funds to another account"
      className={styles.selfAccount}
      tooltip={<T id="sendtab.sendSelfTitle" m="Send funds to another account" />}
      tooltipClassName={styles.tooltipSendToSelf}
      onClick={onShowSendSelf}
    />
  );

const addOutput: ReactNode = <T id="sendtab.addOutput" m="Add output" />;

export const AddInputIcon = (props: SendOutputRowProps) => {
  const { index, isSendSelf, isSendAll, onlySendSelfAllowed, onAddOutput, onRemoveOutput } = props;
  const isAlone = isSendSelf || onlySendSelfAllowed || isSendAll;
  if (isAlone || index === 0) {
    return (
      <Tooltip content={addOutput} contentClassName={styles.tooltipAddInput}>
        <ButtonIcon
          type="plus"
          aria-label="Add output"
          className={classNames(styles.addButton, !isAlone && styles.blue)}
          iconBackgroundColor={isAlone ? "var(--disabled-color)" : "var(--accent-blue)"}
          disabled={isAlone}
          onClick={() => onAddOutput()}
        />
      </Tooltip>
    );
  }
  return (
    <Tooltip content={<T id="sendtab.deleteOutput" m="Delete output" />} contentClassName={styles.tooltipDeleteInput}>
      <ButtonIcon
        type="cancel"
        aria-label="Delete output"
        className={classNames(styles.addButton, styles.delete)}
        iconBackgroundColor="var(--grey-7)"
        onClick={() => {
          onRemoveOutput(index);
          // this button goes with its row
          document.getElementById(`amountInput-${index - 1}`)?.focus();
        }}
      />
    </Tooltip>
  );
};
