/*
 * Draws the send screen from the `store` and `form` that the parent passes in, and keeps no form
 * data itself. `isValid` decides what may be seen and done: without it the details are zero, the
 * send button is disabled and no raw transaction appears. A wallet that can sign gets the send
 * button, with a summary for its passphrase dialog; a watching-only one without a device gets the
 * unsigned transaction instead.
 */
import { type KeyboardEvent, type KeyboardEventHandler, type ReactNode, useRef } from "react";
import { SendTransactionButton } from "#app/components/buttons/SendTransactionButton/SendTransactionButton.tsx";
import { classNames, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Balance } from "../Balance/index.ts";
import { TransitionMotionWrapper } from "../TransitionMotionWrapper/index.ts";
import { UnsignedTx } from "../UnsignedTx/index.ts";
import type { SendForm, SendOutput } from "./sendForm.tsx";
import type { useSendTransaction } from "./useSendTransaction.ts";

/**
 * Classes for the rows and details; the next two types cover the button area and the dialog.
 */
type Part = "sendArea" | "isRow" | "detailsArea" | "detailsLabelColumn" | "detailsValueColumn" | "detailsUnit";
type ButtonPart = "sendButtonArea" | "error" | "disabledTooltip";
type DialogPart = "passphraseModal" | "passphraseModalLabel" | "passphraseModalAddress" | "passphraseModalBalance";

/** The parent screen provides the styles. */
export type SendStyles = { readonly [Class in Part | ButtonPart | DialogPart]?: string };

type Props = {
  /**
   * The hook's whole result, also handed to `Details` and `Summary`.
   */
  store: ReturnType<typeof useSendTransaction>;
  form: SendForm;
  /** There is a transaction that matches the form exactly. */
  isValid: boolean;
  /**
   * Draws one output. It has to attach `onKeyDown` to its fields, or Enter in them won't open the
   * confirmation.
   */
  row: (output: SendOutput, index: number, onKeyDown: KeyboardEventHandler) => ReactNode;
  styles: SendStyles;
  /**
   * Hides only the total, fee and size.
   */
  hideDetails?: boolean;
  sendButtonLabel?: ReactNode;
};

/**
 * `willEnter` starts a new row at opacity 0, and this spring raises it to 1.
 */
const shown = { opacity: 1, transition: { type: "spring", stiffness: 120, damping: 14 } } as const;
/**
 * Stiffer than `shown`, so a removed row fades out faster than a new one fades in.
 */
const gone = { opacity: 0, transition: { type: "spring", stiffness: 210, damping: 20 } } as const;

export const Form = ({ store, form, isValid, row, styles, hideDetails, sendButtonLabel }: Props) => {
  // Lets the key handler reach the send button, which `SendTransactionButton` renders.
  const buttonArea = useRef<HTMLDivElement>(null);
  // A wallet with either device can send from here even if it is watching-only.
  const isOnDevice = store.isTrezor || store.isLedger;
  // Neither the wallet nor a device can sign, so the send button is left out.
  const isSignedElsewhere = store.isWatchingOnly && !isOnDevice;

  /** Enter opens the confirmation, except in a list of choices. */
  const onKeyDown = ({ key, target }: KeyboardEvent) => {
    // On a button the target isn't an input, so Enter keeps its usual effect there.
    const isField = target instanceof HTMLInputElement && target.role !== "combobox";
    // Clicks the first button in the area, so that Enter takes the same path as the mouse. With a
    // device Enter does nothing. If the button is left out, `?.` ends the expression without an
    // error.
    if (key === "Enter" && isField && isValid && !isOnDevice) buttonArea.current?.querySelector("button")?.click();
  };

  // Rows are keyed by `output.key`, not by index: removing the first of three fades out that row
  // and leaves the other two in place. The status texts separate two moments: during
  // `isSendingTransaction` the form is inert and the second text is hidden; afterwards
  // `isBeingSent` means that the outcome is still open.
  return (
    <>
      {/* the form is read-only while its transaction is being signed */}
      <div className={classNames(styles.sendArea, styles.isRow)} inert={store.isSendingTransaction}>
        <TransitionMotionWrapper
          styles={form.outputs.map((output, index) => ({
            key: output.key,
            data: row(output, index, onKeyDown),
            style: shown,
          }))}
          willEnter={() => ({ opacity: 0 })}
          willLeave={() => gone}
        />
        {!hideDetails && <Details store={store} isValid={isValid} styles={styles} />}
      </div>
      <div className={styles.sendButtonArea} ref={buttonArea}>
        {store.constructTxLowBalance && (
          <div className={styles.error} role="alert">
            <T id="send.insuficient.funds" m="Insufficient funds" />
          </div>
        )}
        <div role="status">
          {form.isSent && <T id="send.status.sent" m="The transaction was sent." />}
          {store.isBeingSent && !store.isSendingTransaction && (
            <T
              id="send.status.mayBeSent"
              m="This transaction may have been sent. Press the button again to send the same one: it can't be paid twice."
            />
          )}
        </div>
        {!isSignedElsewhere && (
          <Tooltip
            disabled={!store.getRunningIndicator}
            contentClassName={styles.disabledTooltip}
            content={
              <T
                id="send.indicator.running"
                m="Privacy Mixer, Autobuyer or Purchase Ticket Attempt running, please shut them off before sending a transaction."
              />
            }
          >
            <SendTransactionButton
              disabled={!isValid || store.getRunningIndicator}
              account={form.account}
              buttonLabel={sendButtonLabel}
            >
              <Summary store={store} form={form} styles={styles} />
            </SendTransactionButton>
          </Tooltip>
        )}
      </div>
      {isSignedElsewhere && isValid && store.unsignedRawTx && (
        <UnsignedTx title={<T id="send.unsignedRawTxTite" m="Unsigned Raw Transaction:" />} tx={store.unsignedRawTx} />
      )}
    </>
  );
};

/** The amount and fee of the transaction; undefined without one. */
const Details = ({ store, isValid, styles }: Pick<Props, "store" | "isValid" | "styles">) => (
  <div className={styles.detailsArea}>
    <div className={styles.isRow}>
      <div className={styles.detailsLabelColumn}>
        <div>
          <T id="send.totalAmountEstimation" m="Total amount sending" />:
        </div>
        <div>
          <T id="send.feeEstimation" m="Estimated Fee" />:
        </div>
        <div>
          <T id="send.sizeEstimation" m="Estimated Size" />:
        </div>
      </div>
      <div className={styles.detailsValueColumn}>
        <Balance flat amount={isValid ? store.totalSpent : 0} classNameUnit={styles.detailsUnit} />
        <Balance flat amount={isValid ? store.estimatedFee : 0} classNameUnit={styles.detailsUnit} />
        <div>
          {isValid ? store.estimatedSignedSize : 0} <span className={styles.detailsUnit}>Bytes</span>
        </div>
      </div>
    </div>
  </div>
);

/** The description in the passphrase dialog. */
const Summary = ({ store, form, styles }: Pick<Props, "store" | "form" | "styles">) => (
  <div className={styles.passphraseModal}>
    <div className={styles.passphraseModalLabel}>
      {form.isSendSelf ? (
        <T id="send.confirmAmountAccount" m="Destination account" />
      ) : form.outputs.length > 1 ? (
        <T id="send.confirmAmountAddresses" m="Destination addresses" />
      ) : (
        <T id="send.confirmAmountAddress" m="Destination address" />
      )}
      :
    </div>
    <div className={styles.passphraseModalAddress}>
      {form.isSendSelf
        ? store.nextAddressAccount?.name
        : form.outputs.map(({ key, data }) => <div key={key}>{data.destination}</div>)}
    </div>
    <div className={styles.passphraseModalLabel}>
      <T id="send.confirmAmountLabelFor" m="Total Spent" />:
    </div>
    <div className={styles.passphraseModalBalance}>
      <Balance amount={store.totalSpent} />
    </div>
  </div>
);
