/*
 * The form for receiving coins: choose an account, enter an amount, then copy the address, show it
 * as a QR code or ask for a new one. Address, account and amount belong to the parent, which gets
 * each change through a callback and answers with new props. The page itself keeps only the open
 * state of the QR code, the last failure and the short notice. Both address requests run through
 * `ask`, which turns a rejection into a visible message.
 */
import { type ReactNode, useState } from "react";
import { useIntl } from "react-intl";
import { KeyBlueButton } from "#app/components/buttons/index.ts";
import { AccountsSelect, type AmountReport, TavInput } from "#app/components/inputs/index.ts";
import { Subtitle } from "#app/components/shared/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import { ButtonIcon, classNames, copyText, TextHighlighted, Tooltip } from "#app/du-do/index.ts";
import { errorMessage } from "#app/helpers/errors.ts";
import { T } from "#app/i18n/T.tsx";
import type { AccountOption } from "#app/selectors/accounts.ts";
import { QRCodeModal } from "./QRCodeModal/QRCodeModal.tsx";
import styles from "./ReceivePage.module.css";
import { type Notice, useNotice } from "./useNotice.ts";

/**
 * The parent's answer to `onValidateAmount`. The text is not passed back to the input; it only
 * serves to tell a cleared field from one with a wrong entry.
 */
export type RequestedAmount = {
  /** The text as it was typed. */
  amount: string;
  /**
   * In atoms, and handed to the QR code as it is; null leaves the amount out of the payment
   * request.
   */
  amountAtomValue: number | null;
  error: { amount: ReactNode };
};

type Props = RequestedAmount & {
  /**
   * While it is missing, the copy and QR buttons are disabled and the QR code stays closed.
   */
  nextAddress?: string;
  /** Undefined while the address belongs to a hidden account. */
  account?: AccountOption;
  /** The keys are on a hardware wallet. */
  isOnDevice: boolean;
  /**
   * May reject: `ask` catches the error and shows its message below the address.
   */
  onChooseAccount: (accountNumber: number) => Promise<void>;
  /** Resolves once there is a new address. */
  onRequestAddress: () => Promise<void>;
  /**
   * Gets what the amount field reports on a change; checking it is left to the parent.
   */
  onValidateAmount: (typed: AmountReport) => void;
};

/**
 * Typed by `Notice`, so a new kind of notice does not compile until it has a text here.
 */
const noticeTexts: Record<Notice, ReactNode> = {
  copied: <T id="receive.tooltipCopied" m="✓  Copied to Clipboard" />,
  generated: <T id="receive.tooltipGenerated" m="+ New Address Generated" />,
};

export const ReceivePage = ({
  amount,
  amountAtomValue,
  error,
  nextAddress,
  account,
  isOnDevice,
  onChooseAccount,
  onRequestAddress,
  onValidateAmount,
}: Props) => {
  const { formatMessage } = useIntl();
  // Drawing the QR code also requires an address. The flag alone survives a missing address, so
  // the code would show again as soon as one arrives.
  const [isShowingQR, showQR] = useState(false);
  const [failure, setFailure] = useState<string>();
  // `notice` and `isShown` are separate so that the text stays in place while it fades out;
  // `isShown` only switches the style.
  const { notice, isShown, notify } = useNotice();

  // Runs a request to the parent and reports how it ended. Choosing an account passes no `then`
  // and succeeds silently, whereas a new address is announced with "generated".
  const ask = async (forAddress: () => Promise<void>, then?: Notice) => {
    // Removes the message of an earlier attempt at once, so that it does not stand beside a
    // request still running.
    setFailure(undefined);
    try {
      await forAddress();
      // Reached only if the request resolved; after a rejection the user sees the failure and no
      // notice.
      if (then) notify(then);
    } catch (cause) {
      // Nothing is thrown further, so the click and change handlers can ignore the promise that
      // `ask` returns.
      setFailure(errorMessage(cause));
    }
  };

  return (
    <div className={styles.receiveContent}>
      {isShowingQR && nextAddress && (
        <QRCodeModal nextAddress={nextAddress} amount={amountAtomValue} setModal={showQR} />
      )}
      <Subtitle
        title={<T id="receive.subtitle" m="Receive TAV" />}
        docUrl={`${DOCUMENTATION_SITE}/wallets/quelmont/using-quelmont/#receive`}
      />
      <div className={styles.inputs}>
        <div className={styles.inputWrapper}>
          <label className={styles.label} htmlFor="receiveAccountSelect">
            <T id="receive.accountLabel" m="This address is for" />
          </label>
          <AccountsSelect
            id="receiveAccountSelect"
            accountsType="visible"
            account={account}
            onChange={({ value }) => ask(() => onChooseAccount(value))}
            selectClassName={styles.receiveSelectAccountSelectInput}
            selectWithBigFont
            showAccountsButton
          />
        </div>
        <TavInput
          id="amountInput"
          label={<T id="receive.requestedAmountLabel" m="Requested Amount" />}
          placeholder={formatMessage({ id: "receive.amountPlaceholder", defaultMessage: "Amount" })}
          className={styles.requestedAmountInput}
          newBiggerFontStyle
          showErrors={Boolean(error.amount)}
          invalid={Boolean(error.amount)}
          invalidMessage={error.amount}
          // a field that was cleared shows an error, an untouched one does not
          required={Boolean(error.amount) && !amount}
          requiredMessage={error.amount}
          onChangeAmount={onValidateAmount}
        />
      </div>
      {isOnDevice && (
        <p className={styles.hadwareWalletWarning}>
          <T
            id="receive.hardwareWalletWarning"
            m="Caution! Hardware wallets cannot spend from special/staking inputs. Only use this address for receiving funds from normal transacitons. Do not use for staking or treasury related receives."
          />
        </p>
      )}
      <div className={styles.line}>
        <div className={styles.receiveContentNestQR}>
          <TextHighlighted truncate={false} className={styles.address}>
            {nextAddress}
          </TextHighlighted>
          <div className={classNames(styles.receiveContentNestCopyQR, isShown && styles.opacity)}>
            <div className={styles.receiveContentNestCopyQRArrow} />
            <div className={styles.receiveContentNestCopyQRText} role="status">
              {notice && noticeTexts[notice]}
            </div>
          </div>
        </div>
        <Tooltip content={<T id="receiveTab.copy" m="Copy" />}>
          <ButtonIcon
            type="copyToClipboard"
            iconBackgroundColor="var(--accent-blue)"
            disabled={!nextAddress}
            onClick={async () => {
              // The notice appears only if copying succeeded. The empty fallback satisfies the
              // type, as the button is disabled without an address.
              if (await copyText(nextAddress ?? "")) notify("copied");
            }}
          />
        </Tooltip>
        <Tooltip content={<T id="receiveTab.QRCode" m="QR code" />}>
          <ButtonIcon
            type="qr"
            iconBackgroundColor="var(--accent-blue)"
            disabled={!nextAddress}
            onClick={() => showQR(true)}
          />
        </Tooltip>
      </div>
      {failure && (
        <p className={styles.failure} role="alert">
          {failure}
        </p>
      )}
      <div className={styles.generateButton}>
        <KeyBlueButton className={styles.blueButton} onClick={() => ask(onRequestAddress, "generated")}>
          <T id="receive.newAddressBtn" m="Generate new address" />
        </KeyBlueButton>
      </div>
    </div>
  );
};
