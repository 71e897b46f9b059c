/*
 * Switches sending the whole balance on and off through the parent's callbacks; the state itself
 * is the parent's `isSendAll`.
 */
import type { ReactNode } from "react";
import styles from "./ModeButton.module.css";
import { ModeButton } from "./ModeButton.tsx";
import type { SendOutputRowProps } from "./SendTransaction.tsx";

type Props = Pick<SendOutputRowProps, "outputs" | "isSendAll" | "onShowSendAll" | "onHideSendAll"> & {
  /** By the effect of a click. */
  tooltips: { none: ReactNode; cancel: ReactNode; sendAll: ReactNode };
};

/** Sends the account's whole balance to one output. */
export const SendAllFundsIcon = ({ outputs, isSendAll, onShowSendAll, onHideSendAll, tooltips }: Props) => {
  // Checked before the number of outputs, so that the mode can be cancelled in any case.
  if (isSendAll) {
    return <ModeButton isOn title="Cancel sending all funds" tooltip={tooltips.cancel} onClick={onHideSendAll} />;
  }
  // With two outputs the button is disabled, and its tooltip is `none`.
  const isAlone = outputs.length === 1;
  return (
    <ModeButton
      title="Send all funds"
      className={styles.sendMax}
      disabled={!isAlone}
      tooltip={isAlone ? tooltips.sendAll : tooltips.none}
      onClick={onShowSendAll}
    />
  );
};
