/** A plain row of the send form with all features. The application's screens have styled ones. */
import { AddressInput, DetailedAccountsSelect, ReceiveAccountsSelect, TavInput } from "#app/components/inputs/index.ts";
import { Balance } from "#app/components/shared/Balance/index.ts";
import type { SendOutputRowProps } from "#app/components/shared/SendTransaction/index.ts";
import { Button } from "#app/du-do/index.ts";
import styles from "./send.module.css";

/**
 * Keeps no state: values come from the props, and edits go out through the callbacks, with the
 * index telling the form which output changed. Two flags swap the inputs. With isSendAll, the
 * amount field gives way to the fixed sendAllAmount, and with isSendSelf, the address field gives
 * way to a choice of own accounts.
 */
export const SendRow = ({
  index,
  outputs,
  account,
  destination,
  amount,
  error,
  isSendAll,
  isSendSelf,
  sendAllAmount,
  filterAccounts,
  accountsType,
  onlySendSelfAllowed,
  receiveAccount,
  receiveAccountsSelectDisabled,
  onValidateAddress,
  onValidateAmount,
  onChangeAccount,
  onShowSendAll,
  onHideSendAll,
  onShowSendSelf,
  onShowSendOthers,
  onAddOutput,
  onRemoveOutput,
  onKeyDown,
}: SendOutputRowProps) => {
  // The source account and the modes concern the whole form, so they appear once. With three
  // outputs, row 0 has the account chooser, and rows 1 and 2 offer only "Delete output" as an
  // action.
  const isFirst = index === 0;
  // Calls onClick without arguments, so the form's callbacks don't receive the click event.
  const action = (name: string, onClick: () => void, disabled?: boolean) => (
    <Button kind="secondary" size="sm" disabled={disabled} onClick={() => onClick()}>
      {name}
    </Button>
  );
  // The buttons keep "send all" and several outputs apart: adding is disabled while sending all,
  // and "Send all" is disabled once there are two outputs. If only sending to oneself is allowed,
  // the button that switches the recipient is left out. An error text serves both as the flag and
  // as the message, so an empty one shows no error.
  return (
    <div className={styles.row}>
      {isFirst && (
        <DetailedAccountsSelect {...{ account, filterAccounts, accountsType, onKeyDown }} onChange={onChangeAccount} />
      )}
      {isSendAll ? (
        <div>
          <Balance flat amount={sendAllAmount} />
        </div>
      ) : (
        <TavInput
          label="Amount"
          placeholder="Amount"
          newBiggerFontStyle
          required
          amount={amount}
          onChangeAmount={({ atomValue }) => onValidateAmount({ index, atomValue })}
          showErrors={Boolean(error.amount)}
          invalid={Boolean(error.amount)}
          invalidMessage={error.amount}
          requiredMessage={error.amount}
          onKeyDown={onKeyDown}
        />
      )}
      {isSendSelf ? (
        <ReceiveAccountsSelect
          account={receiveAccount}
          isDisabled={receiveAccountsSelectDisabled}
          aria-label="Receiving account"
          selectWithBigFont
          onKeyDown={onKeyDown}
        />
      ) : (
        <AddressInput
          label="Send to"
          placeholder="Recipient’s TAV Address"
          newBiggerFontStyle
          required
          value={destination}
          onChange={({ target }) => onValidateAddress({ index, address: target.value })}
          showErrors={Boolean(error.address)}
          invalid={Boolean(error.address)}
          invalidMessage={error.address}
          requiredMessage={error.address}
          onKeyDown={onKeyDown}
        />
      )}
      <div className={styles.actions}>
        {isFirst && action("Add output", onAddOutput, isSendAll || isSendSelf)}
        {!isFirst && action("Delete output", onRemoveOutput)}
        {isFirst &&
          action(
            isSendAll ? "Cancel sending all" : "Send all",
            isSendAll ? onHideSendAll : onShowSendAll,
            outputs.length > 1,
          )}
        {isFirst &&
          !onlySendSelfAllowed &&
          action(isSendSelf ? "Send to others" : "Send to own account", isSendSelf ? onShowSendOthers : onShowSendSelf)}
      </div>
    </div>
  );
};
