/**
 * The send form's state, and all functions that change it.
 *
 * `revision` increases with every change that affects the transaction. Each request to build a transaction contains the
 * revision, and only a transaction of the current one may be signed: a late answer no longer matches the form. Outputs
 * are identified by their keys, never by their index.
 */
import type { ReactNode } from "react";
import { T } from "#app/i18n/T.tsx";
import type { AccountOption } from "#app/selectors/accounts.ts";

export type SendOutput = {
  key: string;
  data: {
    destination: string;
    /** The wallet has confirmed that the destination is a valid address. */
    isAddress: boolean;
    /** In atoms, from the amount field: NaN for an invalid amount. */
    amount: number | null;
    /** The errors under the two fields. */
    error: { address: ReactNode; amount: ReactNode };
  };
};

export type SendForm = {
  revision: number;
  outputs: readonly SendOutput[];
  account?: AccountOption;
  /** The account's whole balance is sent to the only output. */
  isSendAll: boolean;
  /** The coins stay in the wallet: the destination is an address of an own account. */
  isSendSelf: boolean;
  /** The last transaction was sent, and the form has not been edited since. */
  isSent: boolean;
};

export type SendFormEvent =
  | { type: "addressTyped"; key: string; address: string }
  | { type: "addressChecked"; key: string; address: string; isValid: boolean }
  | { type: "amountTyped"; key: string; amount: number }
  /** Also used to update the same account's balance. */
  | { type: "accountChosen"; account: AccountOption }
  | { type: "outputAdded" }
  | { type: "outputRemoved"; key: string }
  | { type: "sendAllSwitched"; isOn: boolean }
  | { type: "sendSelfSwitched"; isOn: boolean }
  | { type: "ownAddressCame"; address?: string }
  | { type: "published" };

const sendErrors = {
  address: <T id="send.errors.invalidAddress" m="Please enter a valid address" />,
  amount: <T id="send.errors.invalidAmount" m="Please enter a valid amount" />,
  notPositive: <T id="send.errors.negativeAmount" m="Please enter a valid amount (> 0)" />,
};

export const baseOutput = (key = "output_0"): SendOutput => ({
  key,
  data: { destination: "", isAddress: false, amount: null, error: { address: null, amount: null } },
});

export const newSendForm = ({ account, isSendSelf = false }: Partial<SendForm> = {}): SendForm => ({
  revision: 0,
  outputs: [baseOutput()],
  account,
  isSendAll: false,
  isSendSelf,
  isSent: false,
});

/** Whether a transaction can be built from the form. */
export const isComplete = ({ outputs, account }: SendForm): boolean =>
  account !== undefined &&
  outputs.every(({ data }) => data.isAddress && data.amount && !data.error.address && !data.error.amount);

export const sendForm = (form: SendForm, event: SendFormEvent): SendForm => {
  // the row of a removed output stays until its animation has ended
  const output = "key" in event ? form.outputs.find(({ key }) => key === event.key) : undefined;
  if ("key" in event && !output) return form;

  switch (event.type) {
    case "addressTyped":
      return changed(form, withOutput(form, event.key, destination(event.address)));
    case "addressChecked": {
      const isAnswer = output?.data.destination === event.address;
      return isAnswer ? { ...form, ...withOutput(form, event.key, checked(event.isValid)) } : form;
    }
    case "amountTyped":
      return changed(form, withOutput(form, event.key, amount(event.amount)));
    case "accountChosen": {
      const { account } = event;
      const isSame = account.value === form.account?.value;
      if (isSame && (!form.isSendAll || account.spendable === form.account?.spendable)) return { ...form, account };
      return changed(form, { account, ...(form.isSendAll && onlyFirst(form, everything(account))) });
    }
    case "outputAdded":
      return changed(form, { outputs: [...form.outputs, baseOutput(newKey(form))] });
    case "outputRemoved":
      return form.outputs.length === 1
        ? form
        : changed(form, { outputs: form.outputs.filter(({ key }) => key !== event.key) });
    case "sendAllSwitched":
      return changed(form, {
        isSendAll: event.isOn,
        ...onlyFirst(form, event.isOn ? everything(form.account) : { amount: null, amountError: null }),
      });
    case "sendSelfSwitched":
      return changed(form, {
        isSendSelf: event.isOn,
        ...onlyFirst(form, { destination: "", isAddress: false, addressError: null, amountError: null }),
      });
    case "ownAddressCame": {
      const { address = "" } = event;
      if (!form.isSendSelf || form.outputs.every(({ data }) => data.destination === address)) return form;
      const own = { destination: address, isAddress: Boolean(address), addressError: null };
      return changed(form, { outputs: form.outputs.map((one) => edited(one, own)), isSent: form.isSent });
    }
    case "published":
      return changed(form, { isSendAll: false, outputs: [baseOutput(newKey(form))], isSent: true });
  }
};

/** The next revision: earlier transactions no longer match the form. */
const changed = (form: SendForm, changes: Partial<SendForm>): SendForm => ({
  ...form,
  isSent: false,
  ...changes,
  revision: form.revision + 1,
});

/** A key that no output of this form has had, so that its fields start empty. */
const newKey = ({ revision }: SendForm) => `output_${revision + 1}`;

type Edit = Partial<Omit<SendOutput["data"], "error">> & { addressError?: ReactNode; amountError?: ReactNode };

const edited = ({ key, data }: SendOutput, { addressError, amountError, ...edit }: Edit): SendOutput => {
  const { address, amount } = data.error;
  const error = {
    address: addressError === undefined ? address : addressError,
    amount: amountError === undefined ? amount : amountError,
  };
  return { key, data: { ...data, ...edit, error } };
};

const withOutput = ({ outputs }: SendForm, key: string, edit: Edit) => ({
  outputs: outputs.map((output) => (output.key === key ? edited(output, edit) : output)),
});

const onlyFirst = ({ outputs }: SendForm, edit: Edit) => ({
  outputs: outputs.slice(0, 1).map((one) => edited(one, edit)),
});

/** Invalid until the wallet has confirmed the address. */
const destination = (typed: string): Edit => ({
  destination: typed,
  isAddress: false,
  addressError: typed ? null : sendErrors.address,
});

const checked = (isAddress: boolean): Edit => ({ isAddress, addressError: isAddress ? null : sendErrors.address });

const amount = (atoms: number): Edit => {
  if (Number.isNaN(atoms)) return { amount: atoms, amountError: sendErrors.amount };
  return { amount: atoms, amountError: atoms > 0 ? null : sendErrors.notPositive };
};

const everything = (account: AccountOption | undefined): Edit => ({
  amount: account?.spendable ?? 0,
  amountError: null,
});
