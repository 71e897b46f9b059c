/*
 * Draws an output of the form for sending to the unmixed account; PrivacyContent passes it to
 * SendTransaction as the row to use. It keeps no state: the accounts, amount and errors come in as
 * properties, and changes go back through the form's callbacks. The receiver is only displayed, as
 * its selection gets no handler for changes.
 */
import { useIntl } from "react-intl";
import { AccountsSelect, ReceiveAccountsSelect, TavInput } from "#app/components/inputs/index.ts";
import { Balance } from "#app/components/shared/index.ts";
import type { SendOutputRowProps } from "#app/components/shared/SendTransaction/index.ts";
import { SendAllFundsIcon } from "#app/components/shared/SendTransaction/SendAllFundsIcon.tsx";
import { T } from "#app/i18n/T.tsx";
import styles from "./SendOutputRow.module.css";

/**
 * Handed to SendAllFundsIcon as the texts for its states. They are constants, so they aren't built
 * again for each render.
 */
const sendAllTooltips = {
  none: <T id="send.sendAllTitle.disabled" m="Send all funds from selected account - Disabled" />,
  cancel: <T id="send.cancelSendAllTitle" m="Cancel sending all funds" />,
  sendAll: <T id="send.sendAllTitle" m="Send all funds from selected account" />,
};

/** Sends coins to the account that is mixed. */
export const SendOutputRow = (props: SendOutputRowProps) => {
  // The placeholder has to be a plain string, which the element made by T is not.
  const { formatMessage } = useIntl();
  const { index, amount, error, account, receiveAccount, isSendAll, onKeyDown } = props;
  // Builds a new array, because the one in the properties belongs to the form and must not change.
  // Without a receiver, the form's own list is used as it is.
  const filterAccounts = receiveAccount ? [...props.filterAccounts, receiveAccount] : props.filterAccounts;
  // The source account and the icon for sending all funds appear only in the row with index 0, so
  // further rows would not repeat them. When everything is sent, the amount is a result and not an
  // input, so sendAllAmount replaces the field. Otherwise the field reports atoms, and the index
  // goes with them to tell the form which output changed. An error for the amount serves as the
  // message for both an invalid and an empty field.
  return (
    <div className={styles.sendOutputContainer}>
      {index === 0 && (
        <>
          <label htmlFor="fromAccount">
            <T id="send.from" m="From" />:
          </label>
          <AccountsSelect
            id="fromAccount"
            account={account}
            // coins that are already in that account need not be sent
            filterAccounts={filterAccounts}
            accountsType={props.accountsType}
            onChange={props.onChangeAccount}
            onKeyDown={onKeyDown}
          />
        </>
      )}
      <label htmlFor="toAccount">
        <T id="send.to" m="To" />:
      </label>
      <ReceiveAccountsSelect
        id="toAccount"
        account={receiveAccount}
        isDisabled={props.receiveAccountsSelectDisabled}
        showAccountsButton={false}
        onKeyDown={onKeyDown}
      />
      <label htmlFor="amountInput">
        <T id="send.amount" m="Amount" />:
      </label>
      <div className={styles.amountInputWrapper}>
        {isSendAll ? (
          <div id="amountInput" className={styles.sendAll}>
            <Balance flat amount={props.sendAllAmount} />
          </div>
        ) : (
          <TavInput
            id="amountInput"
            className={styles.tavInput}
            required
            amount={amount}
            placeholder={formatMessage({ id: "send.amountPlaceholder", defaultMessage: "Amount" })}
            showErrors={Boolean(error.amount)}
            invalid={Boolean(error.amount)}
            invalidMessage={error.amount}
            requiredMessage={error.amount}
            onChangeAmount={({ atomValue }) => props.onValidateAmount({ index, atomValue })}
            onKeyDown={onKeyDown}
          />
        )}
        {index === 0 && <SendAllFundsIcon {...props} tooltips={sendAllTooltips} />}
      </div>
    </div>
  );
};
