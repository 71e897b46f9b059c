/*
 * Draws one row of the send form from its props and keeps no state of its own: each change of
 * amount, address or account goes out through a callback and returns as a new prop. Callbacks for
 * amount and address carry the row's index, so the owner knows which output is meant. The mode
 * flags choose the controls: sending all replaces the amount field with a fixed balance, and
 * sending to oneself replaces the address field with an account selection.
 */
import { useIntl } from "react-intl";
import { wallet } from "#app/bridge.ts";
import { AddressInput, DetailedAccountsSelect, ReceiveAccountsSelect, TavInput } from "#app/components/inputs/index.ts";
import { Balance } from "#app/components/shared/Balance/index.ts";
import type { SendOutputRowProps } from "#app/components/shared/SendTransaction/index.ts";
import { SendAllFundsIcon } from "#app/components/shared/SendTransaction/SendAllFundsIcon.tsx";
import { Button, classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { AccountOption } from "#app/selectors/accounts.ts";
import { AddInputIcon, SendSelfIcon, sendAllTooltips } from "./icons.tsx";
import styles from "./SendOutputRow.module.css";

/** The share of the account's balance that this output takes, in per cent with two decimals. */
export const getPercentOfAmount = (
  account: Pick<AccountOption, "spendable"> | undefined,
  amount: number | null,
  isSendAll: boolean,
): string => {
  // Comes first because the amount prop plays no part when everything is sent.
  if (isSendAll) return "100";
  // Covers an empty, zero, NaN or negative amount and a missing account. Without the check of the
  // spendable balance, an empty account would lead to a division by zero.
  if (!amount || amount <= 0 || !account || account.spendable <= 0) return "0";
  // 14 of 1000 atoms give "1.40". The text has a decimal point in each locale, so it can be
  // converted back with Number; the localized form is made only when drawing.
  return ((amount / account.spendable) * 100).toFixed(2);
};

/**
 * One output of the form: its amount and destination. The first one also contains the account that pays for all of
 * them.
 */
export const SendOutputRow = (props: SendOutputRowProps) => {
  const { formatMessage, formatNumber } = useIntl();
  const { index, destination, amount, error, account, isSendAll, isSendSelf, sendAllAmount, onKeyDown } = props;
  // The remove button in icons.tsx builds the same id for the preceding row to move the focus
  // there, so both patterns must change together.
  const amountId = `amountInput-${index}`;
  // Whichever destination control is drawn gets this id, so it also ties the label of the account
  // selection to its field.
  const addressId = `addressInput-${index}`;
  const percent = getPercentOfAmount(account, amount, isSendAll);
  // Compares the rounded figure: 1001 of 1000 atoms give "100.10", which is too much, while
  // exactly 1000 give "100.00", which is not.
  const isTooMuch = Number(percent) > 100;

  // Used by the buttons for clearing and pasting. The new address takes the same way through
  // onValidateAddress as a typed one.
  const replaceAddress = (address: string) => {
    props.onValidateAddress({ address, index });
    // the clicked button is replaced by the other one, which gets the focus
    document.getElementById(addressId)?.focus();
  };

  // Only the row with index 0 draws the paying account and the mode icons. For the percentage,
  // Number drops trailing zeros, so "1.40" becomes 1.4 and two decimals are demanded again,
  // whereas "0" and "100" have no point and stay without decimals. A share above 100 is not
  // formatted but shown as ">100".
  return (
    <div className={classNames(styles.sendOutputContainer, index > 0 && styles.plus)}>
      {index === 0 && (
        <div className={classNames(styles.sendInputWrapper, styles.from)}>
          <DetailedAccountsSelect
            account={account}
            filterAccounts={props.filterAccounts}
            accountsType={props.accountsType}
            onKeyDown={onKeyDown}
            onChange={props.onChangeAccount}
          />
          <div className={styles.sendIcons}>
            <SendAllFundsIcon {...props} tooltips={sendAllTooltips} />
            {!props.onlySendSelfAllowed && <SendSelfIcon {...props} />}
          </div>
        </div>
      )}
      <div className={classNames(styles.amountContainer, isSendAll && styles.sendAllContainer)}>
        {isSendAll ? (
          <div className={styles.amount}>
            <div id={`${amountId}-label`} className={styles.amountInputLabel}>
              <T id="sendtab.sendAllAmountLabel" m="Amount" />
            </div>
            {/* biome-ignore lint/a11y/useSemanticElements: it contains amounts, not form fields */}
            <div id={amountId} role="group" aria-labelledby={`${amountId}-label`} className={styles.sendAll}>
              <Balance flat amount={sendAllAmount} />
            </div>
          </div>
        ) : (
          <TavInput
            id={amountId}
            label={formatMessage({ id: "sendtab.amountLabel", defaultMessage: "Amount" })}
            placeholder={formatMessage({ id: "sendtab.amountPlaceholder", defaultMessage: "Amount" })}
            className={styles.amount}
            newBiggerFontStyle
            required
            amount={amount}
            showErrors={Boolean(error.amount)}
            invalid={Boolean(error.amount)}
            invalidMessage={error.amount}
            requiredMessage={error.amount}
            onChangeAmount={({ atomValue }) => props.onValidateAmount({ index, atomValue })}
            onKeyDown={onKeyDown}
          />
        )}
        <div className={classNames(styles.percentOfBalance, isTooMuch && styles.error)}>
          <T
            id="sendtab.percentOfBalance"
            m="{percent}% of Account Balance"
            values={{
              percent: isTooMuch
                ? ">100"
                : formatNumber(Number(percent), { minimumFractionDigits: percent.includes(".") ? 2 : 0 }),
            }}
          />
        </div>
      </div>
      <div className={styles.destinationContainer}>
        {isSendSelf ? (
          <div className={styles.address}>
            <label htmlFor={addressId} className={styles.addressInputLabel}>
              <T id="sendtab.sendTo" m="Send to" />
            </label>
            <ReceiveAccountsSelect
              id={addressId}
              selectWithBigFont
              isDisabled={props.receiveAccountsSelectDisabled}
              showAccountsButton={false}
              account={props.receiveAccount}
              onKeyDown={onKeyDown}
            />
          </div>
        ) : (
          <AddressInput
            id={addressId}
            label={formatMessage({ id: "sendtab.addressLabel", defaultMessage: "Send to" })}
            placeholder={formatMessage({
              id: "sendtab.recipientsAddrPlaceholder",
              defaultMessage: "Recipient’s TAV Address",
            })}
            className={styles.address}
            inputClassNames={classNames(styles.addressInput, error.address && styles.error)}
            newBiggerFontStyle
            required
            autoFocus={index === 0}
            value={destination}
            showErrors={Boolean(error.address)}
            invalid={Boolean(error.address)}
            invalidMessage={error.address}
            requiredMessage={error.address}
            onChange={({ target }) => props.onValidateAddress({ address: target.value, index })}
            onKeyDown={onKeyDown}
          >
            {destination ? (
              <button
                type="button"
                aria-label="Clear Address"
                className={styles.clearAddressButton}
                onClick={(event) => {
                  event.preventDefault();
                  // With an empty destination, the Paste button takes the place of this one.
                  replaceAddress("");
                }}
              />
            ) : (
              <Button
                size="sm"
                kind="secondary"
                onClick={(event) => {
                  event.preventDefault();
                  // The clipboard is read only on this click. Trimming removes spaces and line
                  // breaks that were copied along with the address.
                  replaceAddress(wallet.readFromClipboard().trim());
                }}
              >
                <T id="sendtab.pasteAddress" m="Paste" />
              </Button>
            )}
          </AddressInput>
        )}
        <AddInputIcon {...props} />
      </div>
    </div>
  );
};
