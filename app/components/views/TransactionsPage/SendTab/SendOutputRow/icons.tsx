/** The buttons of an output's row. */
import type { ReactNode } from "react";
import { useIntl } from "react-intl";
import type { SendOutputRowProps } from "#app/components/shared/SendTransaction/index.ts";
import { ModeButton } from "#app/components/shared/SendTransaction/ModeButton.tsx";
import { ButtonIcon, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./SendOutputRow.module.css";

/** By the effect of a click. */
export const sendAllTooltips = {
  none: <T id="sendtab.sendAllTitle.disabled" m="Send all funds from selected account - Disabled" />,
  cancel: <T id="sendtab.cancelSendAllTitle" m="Cancel sending all funds" />,
  sendAll: <T id="sendtab.sendAllTitle" m="Send all funds from selected account" />,
};

/**
 * Shows the button for the mode that is not active: while sending to oneself, a click leads back
 * to other recipients, and otherwise to the own accounts.
 */
export const SendSelfIcon = ({ isSendSelf, onShowSendSelf, onShowSendOthers }: SendOutputRowProps) =>
  isSendSelf ? (
    <ModeButton
      isOn
      title="Send funds to another wallet"
      tooltip={<T id="sendtab.sendOthersTitle" m="Send funds to another wallet" />}
      onClick={onShowSendOthers}
    />
  ) : (
    <ModeButton
      title="Send funds to another account"
      className={styles.selfAccount}
      tooltip={<T id="sendtab.sendSelfTitle" m="Send funds to another account" />}
      onClick={onShowSendSelf}
    />
  );

const addOutput: ReactNode = <T id="sendtab.addOutput" m="Add output" />;

/**
 * The first row adds outputs and each further row removes itself, so one place in the layout
 * serves both buttons.
 */
export const AddInputIcon = (props: SendOutputRowProps) => {
  const { index, isSendSelf, isSendAll, onlySendSelfAllowed, onAddOutput, onRemoveOutput } = props;
  const { formatMessage } = useIntl();
  // In each of these modes the form is limited to one output, so the plus button stays visible but
  // is grey and disabled.
  const isAlone = isSendSelf || onlySendSelfAllowed || isSendAll;
  if (isAlone || index === 0) {
    return (
      <Tooltip content={addOutput}>
        <ButtonIcon
          type="plus"
          aria-label={formatMessage({ id: "sendtab.addOutput", defaultMessage: "Add output" })}
          className={styles.addButton}
          iconBackgroundColor={isAlone ? "var(--disabled-color)" : "var(--accent-blue)"}
          disabled={isAlone}
          onClick={() => onAddOutput()}
        />
      </Tooltip>
    );
  }
  // Reached only with an index above 0 and outside the modes above, so there is a preceding row to
  // return to.
  return (
    <Tooltip content={<T id="sendtab.deleteOutput" m="Delete output" />}>
      <ButtonIcon
        type="cancel"
        aria-label={formatMessage({ id: "sendtab.deleteOutput", defaultMessage: "Delete output" })}
        className={styles.addButton}
        iconBackgroundColor="var(--grey-7)"
        onClick={() => {
          // The index identifies the output to remove. Removing output 2 moves the focus to the
          // amount of output 1, so keyboard users do not lose their place; if that field is not
          // found, the focus is left alone.
          onRemoveOutput(index);
          // this button is removed together with its row
          document.getElementById(`amountInput-${index - 1}`)?.focus();
        }}
      />
    </Tooltip>
  );
};
