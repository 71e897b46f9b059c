import {
  type ComponentType,
  type KeyboardEventHandler,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useRef,
} from "react";
import type { AccountOption } from "#app/selectors/accounts.ts";
import { Form, type SendStyles } from "./Form.tsx";
import type { SendOutput } from "./sendForm.tsx";
import { useConstruction } from "./useConstruction.ts";
import { useOutputs } from "./useOutputs.ts";
import { useSendTransaction } from "./useSendTransaction.ts";

/** The data for an output's row. The callbacks belong to this output, even if its row moves. */
export type SendOutputRowProps = Pick<SendOutput["data"], "destination" | "amount" | "error"> & {
  index: number;
  outputs: readonly SendOutput[];
  account?: AccountOption;
  isSendAll: boolean;
  isSendSelf: boolean;
  /** The account's spendable balance. */
  sendAllAmount: number;
  /** The total of the last built transaction, including the fee. */
  totalSpent: number;
  filterAccounts: readonly number[];
  accountsType: "visible" | "spending";
  onlySendSelfAllowed?: boolean;
  receiveAccountsSelectDisabled?: boolean;
  receiveAccount?: number;
  onValidateAddress: (typed: { address: string; index?: number }) => void;
  onValidateAmount: (typed: { atomValue: number; index?: number }) => void;
  onChangeAccount: (account: AccountOption) => void;
  onShowSendAll: () => void;
  onHideSendAll: () => void;
  onShowSendSelf: () => void;
  onShowSendOthers: () => void;
  onAddOutput: () => void;
  onRemoveOutput: (index?: number) => void;
  onKeyDown: KeyboardEventHandler;
};

export type SendTransactionProps = {
  SendOutputRow: ComponentType<SendOutputRowProps>;
  styles: SendStyles;
  /** The initial account to send from. */
  spendingAccount?: AccountOption;
  /** Numbers of accounts that can't be chosen for sending. */
  filterFromAccounts?: readonly number[];
  onlySendSelfAllowed?: boolean;
  /** The only account that may receive, when sending to own accounts. */
  receiveAccount?: number;
  receiveAccountsSelectDisabled?: boolean;
  hideDetails?: boolean;
  sendButtonLabel?: ReactNode;
};

const NONE: readonly number[] = [];

/**
 * The form for sending coins. Its state and rules are in `sendForm.tsx`; this component connects them to the wallet,
 * which builds a transaction for each revision, and to the parent screen's rows.
 */
export const SendTransaction = ({
  SendOutputRow,
  styles,
  spendingAccount,
  filterFromAccounts,
  onlySendSelfAllowed,
  receiveAccount,
  receiveAccountsSelectDisabled,
  hideDetails,
  sendButtonLabel,
}: SendTransactionProps) => {
  const store = useSendTransaction();
  const first = { account: spendingAccount ?? store.defaultSpendingAccount, isSendSelf: onlySendSelfAllowed };
  const { form, change, setAddress } = useOutputs(store, first, receiveAccount);
  const { outputs, account, isSendAll, isSendSelf } = form;
  const isValid = useConstruction(form, store);

  const startOver = useEffectEvent(() => {
    change({ type: "published" });
    if (isSendSelf && store.nextAddressAccount) store.onGetNextAddressAttempt(store.nextAddressAccount.value);
  });
  // the last published transaction may be older than the form
  const published = useRef(store.publishTxResponse);
  useEffect(() => {
    if (!store.publishTxResponse || store.publishTxResponse === published.current) return;
    published.current = store.publishTxResponse;
    startOver();
  }, [store.publishTxResponse]);

  const filterAccounts = isSendSelf ? NONE : (filterFromAccounts ?? store.notMixedAccounts);
  const shared = {
    outputs,
    account,
    isSendAll,
    isSendSelf,
    sendAllAmount: account?.spendable ?? 0,
    totalSpent: store.totalSpent,
    filterAccounts,
    accountsType: filterAccounts.length > 0 ? ("visible" as const) : ("spending" as const),
    onlySendSelfAllowed,
    receiveAccountsSelectDisabled,
    receiveAccount,
    onChangeAccount: (chosen: AccountOption) => change({ type: "accountChosen", account: chosen }),
    onShowSendAll: () => change({ type: "sendAllSwitched", isOn: true }),
    onHideSendAll: () => change({ type: "sendAllSwitched", isOn: false }),
    onShowSendSelf: () => change({ type: "sendSelfSwitched", isOn: true }),
    onShowSendOthers: () => change({ type: "sendSelfSwitched", isOn: false }),
    onAddOutput: () => change({ type: "outputAdded" }),
  };
  const row = (
    { key, data: { destination, amount, error } }: SendOutput,
    index: number,
    onKeyDown: KeyboardEventHandler,
  ) => (
    <SendOutputRow
      {...shared}
      {...{ index, destination, amount, error, onKeyDown }}
      onValidateAddress={({ address }) => setAddress(key, address)}
      onValidateAmount={({ atomValue }) => change({ type: "amountTyped", key, amount: atomValue })}
      onRemoveOutput={() => change({ type: "outputRemoved", key })}
    />
  );
  return <Form {...{ store, form, isValid, row, styles, hideDetails, sendButtonLabel }} />;
};
