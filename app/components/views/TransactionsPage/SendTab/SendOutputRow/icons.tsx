/** What a row offers beside its fields. */
import type { ReactNode } from "react";
import type { SendOutputRowProps } from "#app/components/shared/SendTransaction/index.ts";
import { ButtonIcon, classNames, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./SendOutputRow.module.css";

type PictureProps = { title: string; className: string; disabled?: boolean; onClick?: () => void };

/** Its drawing comes from the theme. */
const PictureButton = ({ title, className, disabled, onClick }: PictureProps) => (
  <button
    type="button"
    aria-label={title}
    className={classNames(styles.picture, className)}
    disabled={disabled}
    onClick={() => onClick?.()}
  />
);

const Cancel = ({ onClick, label }: { onClick: () => void; label: string }) => (
  <ButtonIcon type="cancel" aria-label={label} iconBackgroundColor="var(--grey-7)" onClick={() => onClick()} />
);

export const SendAllFundsIcon = ({ outputs, isSendAll, onShowSendAll, onHideSendAll }: SendOutputRowProps) => {
  if (outputs.length > 1) {
    return (
      <Tooltip
        contentClassName={styles.tooltipSendAllDisabled}
        content={<T id="sendtab.sendAllTitle.disabled" m="Send all funds from selected account - Disabled" />}
      >
        <PictureButton title="Send all funds" className={styles.sendMax} disabled />
      </Tooltip>
    );
  }
  if (isSendAll) {
    return (
      <Tooltip
        contentClassName={styles.tooltipSendAll}
        content={<T id="sendtab.cancelSendAllTitle" m="Cancel sending all funds" />}
      >
        <Cancel label="Cancel sending all funds" onClick={onHideSendAll} />
      </Tooltip>
    );
  }
  return (
    <Tooltip
      contentClassName={styles.tooltipSendAll}
      content={<T id="sendtab.sendAllTitle" m="Send all funds from selected account" />}
    >
      <PictureButton title="Send all funds" className={styles.sendMax} onClick={onShowSendAll} />
    </Tooltip>
  );
};

export const SendSelfIcon = ({ isSendSelf, onShowSendSelf, onShowSendOthers }: SendOutputRowProps) =>
  isSendSelf ? (
    <Tooltip
      contentClassName={styles.tooltipSendToSelf}
      content={<T id="sendtab.sendOthersTitle" m="Send funds to another wallet" />}
    >
      <Cancel label="Send funds to another wallet" onClick={onShowSendOthers} />
    </Tooltip>
  ) : (
    <Tooltip
      contentClassName={styles.tooltipSendToSelf}
      content={<T id="sendtab.sendSelfTitle" m="Send funds to another account" />}
    >
      <PictureButton title="Send funds to another account" className={styles.selfAccount} onClick={onShowSendSelf} />
    </Tooltip>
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
        onClick={() => onRemoveOutput(index)}
      />
    </Tooltip>
  );
};
