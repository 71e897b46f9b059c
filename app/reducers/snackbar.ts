/**
 * The short notices over the page: the outcomes of commands, and new transactions.
 *
 * Commands create no notices. They dispatch their outcome, and this slice turns the action types listed in
 * `messages.ts` into notices.
 */

import type { TransactionTypeName } from "#app/constants/records.ts";
import { errorCode, errorText, hasReason, isErrorRecord } from "#app/helpers/errors.ts";
import { oneLine } from "#app/helpers/strings.ts";
import { type Bare, type Failure, type Rule, type Rules, type StateOf, slice } from "./core/slice.ts";
import type { NormalizedWalletTransaction } from "./grpc/normalizedTransactions.ts";
import { failureMessages, type MessageDescriptor, messages, plainFailures, successMessages } from "./messages.ts";

/**
 * The conditional type makes Omit work on each member of the union separately; a plain Omit on the
 * union would keep only the fields that all members share. `type` becomes a string because the
 * stored notice holds a name there.
 */
type Noticed<Transaction> = Transaction extends unknown ? Omit<Transaction, "type"> & { type: string } : never;
export type TransactionNotice = Noticed<NormalizedWalletTransaction>;

export type SnackbarMessage = {
  /** "Success", "Error", "SNACKBAR_SIMPLE_MESSAGE", or the direction or kind of a new transaction */
  type: string;
  /**
   * The two forms are told apart by `"txHash" in message`: a transaction has the field, a text
   * message doesn't.
   */
  message: MessageDescriptor | TransactionNotice;
  /** the values of the text's placeholders */
  values?: Readonly<Record<string, unknown>>;
  /** a simple message has none */
  key?: string;
};

const fields = { application: { messages: [] as SnackbarMessage[] }, wallet: {} };

export type SnackbarState = StateOf<typeof fields>;

type ToggledPin = { clearProtection?: boolean; deviceLabel?: string | null };

/** The successes whose notice has more fields than its text. */
type SuccessDetails = {
  EXPORT_COMPLETED: { filename: string };
  PURCHASETICKETS_SUCCESS: { purchaseTicketsResponse: { ticketHashes: string[] } };
  PURCHASETICKETS_SUCCESS_LESS: { purchaseTicketsResponse: { ticketHashes: string[] }; numAttempted: number };
  TRZ_TOGGLEPINPROTECTION_SUCCESS: ToggledPin;
  TRZ_TOGGLEPASSPHRASEPROTECTION_SUCCESS: { enablePassphraseProtection: boolean; deviceLabel?: string | null };
  TRZ_TOGGLEPASSPHRASEONDEVICE_SUCCESS: { enablePassphraseOnDevice: boolean; deviceLabel?: string | null };
  TRZ_CHANGELABEL_SUCCESS: { deviceLabel: string };
  LNWALLET_INVOICE_SETTLED: { invoice: { memo: string } };
  LNWALLET_EXPORTBACKUP_SUCCESS: { destPath: string };
};

/**
 * The action types come from the keys in `messages.ts`, so a new entry there gains both a payload
 * and a generated rule here.
 */
type SuccessType = keyof typeof successMessages;
type FailureType = keyof typeof failureMessages | (typeof plainFailures)[number];

/**
 * Successes with details are taken out of the Bare part first, so that their payload is described
 * by SuccessDetails alone.
 */
export type SnackbarPayloads = Record<Exclude<SuccessType, keyof SuccessDetails>, Bare> &
  Record<FailureType, Failure> &
  SuccessDetails & {
    /**
     * Adds the host to the failure's error; `failure` passes it on as a value for the text.
     */
    SETBALLOTDVOTECHOICE_SINGLE_FAILED: { host: string };
    CONNECTDAEMON_FAILURE: Failure & { daemonTimeout?: boolean };
    /** the notice is about the last transaction */
    NEW_TRANSACTIONS_RECEIVED: {
      newlyMinedTransactions: NormalizedWalletTransaction[];
      newlyUnminedTransactions: NormalizedWalletTransaction[];
    };
    SESSION_ENDED: Bare;
    SNACKBAR_SIMPLE_MESSAGE: { message: MessageDescriptor };
    SNACKBAR_DISMISS_MESSAGES: { newMessages: SnackbarMessage[] };
  };

type Notice = Omit<SnackbarMessage, "key">;

/**
 * Builds a new array and leaves the old one untouched. The random key tells apart two notices with
 * the same content.
 */
const appended = (notice: Notice, state: SnackbarState): SnackbarState => ({
  messages: [...state.messages, { ...notice, key: `ntf${Math.random()}` }],
});

const success = (message: MessageDescriptor, values?: Notice["values"]): Notice => ({
  type: "Success",
  message,
  values,
});

/**
 * `isOn` is the state after the command, and picks between the two texts.
 */
const toggled = (message: { on: MessageDescriptor; off: MessageDescriptor }, isOn: boolean, label?: string | null) =>
  success(isOn ? message.on : message.off, { label });

/**
 * The mapped type demands one builder for each entry of SuccessDetails, so a detail type without
 * its notice doesn't compile.
 */
const detailed: { [Type in keyof SuccessDetails]: (action: SuccessDetails[Type]) => Notice } = {
  EXPORT_COMPLETED: ({ filename }) => success(messages.EXPORT_COMPLETED, { filename }),
  PURCHASETICKETS_SUCCESS: ({ purchaseTicketsResponse }) =>
    success(messages.PURCHASETICKETS_SUCCESS, { numTickets: purchaseTicketsResponse.ticketHashes.length }),
  PURCHASETICKETS_SUCCESS_LESS: ({ purchaseTicketsResponse, numAttempted }) =>
    success(messages.PURCHASETICKETS_SUCCESS_LESS, {
      numTickets: purchaseTicketsResponse.ticketHashes.length,
      numAttempted,
    }),
  // The flag says that protection was removed, hence the negation: clearProtection true gives isOn
  // false and the "disabled" text, while an absent flag gives the "enabled" one.
  TRZ_TOGGLEPINPROTECTION_SUCCESS: ({ clearProtection, deviceLabel }) =>
    toggled(
      {
        on: messages.TRZ_TOGGLEPINPROTECTION_SUCCESS_ENABLED,
        off: messages.TRZ_TOGGLEPINPROTECTION_SUCCESS_DISABLED,
      },
      !clearProtection,
      deviceLabel,
    ),
  TRZ_TOGGLEPASSPHRASEPROTECTION_SUCCESS: ({ enablePassphraseProtection, deviceLabel }) =>
    toggled(
      {
        on: messages.TRZ_TOGGLEPASSPHRASEPROTECTION_SUCCESS_ENABLED,
        off: messages.TRZ_TOGGLEPASSPHRASEPROTECTION_SUCCESS_DISABLED,
      },
      enablePassphraseProtection,
      deviceLabel,
    ),
  TRZ_TOGGLEPASSPHRASEONDEVICE_SUCCESS: ({ enablePassphraseOnDevice, deviceLabel }) =>
    toggled(
      {
        on: messages.TRZ_TOGGLEPASSPHRASEONDEVICE_SUCCESS_ENABLED,
        off: messages.TRZ_TOGGLEPASSPHRASEONDEVICE_SUCCESS_DISABLED,
      },
      enablePassphraseOnDevice,
      deviceLabel,
    ),
  TRZ_CHANGELABEL_SUCCESS: ({ deviceLabel }) => success(messages.TRZ_CHANGELABEL_SUCCESS, { label: deviceLabel }),
  LNWALLET_INVOICE_SETTLED: ({ invoice }) => success(messages.LNWALLET_INVOICE_SETTLED, { memo: invoice.memo }),
  LNWALLET_EXPORTBACKUP_SUCCESS: ({ destPath }) => success(messages.LNWALLET_EXPORTBACKUP_SUCCESS, { destPath }),
};

/** Reasons that have the same text for every command. */
const commonFailures = [
  ["WRONG_PASSPHRASE", messages.WRONG_PASSPHRASE_MSG],
  ["CHANGE_NOT_MADE", messages.CHANGE_NOT_MADE],
  ["OUTCOME_OPEN", messages.OUTCOME_OPEN],
] as const;

/** An error record without a text shows its fields. */
const failure = (message: MessageDescriptor, { error, host }: Failure & { host?: string }): Notice => {
  // Tested first, since such a record has no text to show. The command's own message, the common
  // reasons and the host are not used in this case.
  if (isErrorRecord(error)) {
    // For example, { code: 5, details: "gone" } becomes ["code: 5", "details: gone"].
    const parts = Object.entries(error).map(([field, value]) => oneLine(`${field}: ${value}`));
    return { type: "Error", message: messages.ERROR_IS_OBJECT, values: { error: parts } };
  }
  return {
    type: "Error",
    message: commonFailures.find(([reason]) => hasReason(error, reason))?.[1] ?? message,
    // it may contain the words of a server or of another Lightning node
    values: { originalError: oneLine(errorText(error)), ...(host !== undefined && { host }) },
  };
};

/**
 * The position is the numeric type of a stake transaction, so the order must not change: 2 is
 * "vote".
 */
const typeNames: TransactionTypeName[] = ["regular", "ticket", "vote", "revocation", "coinbase"];

/**
 * A number beyond the list falls back to the transaction's txType. Other transactions are named by
 * their direction, such as "sent".
 */
const kindOf = (transaction: NormalizedWalletTransaction): string =>
  transaction.isStake ? (typeNames[transaction.type] ?? transaction.txType) : transaction.txDirection;

type Rows<Type extends string> = Record<Type, Rule<SnackbarState, object>>;

/**
 * Makes one rule per success. `detailed` is spread last, so its builder wins over a plain text of
 * the same type; a function is called with the action, and anything else is a text without values.
 * The cast is needed because Object.fromEntries forgets which keys it was given.
 */
const successRows = Object.fromEntries(
  Object.entries({ ...successMessages, ...detailed }).map(([type, notice]) => [
    type,
    (action: never, state: SnackbarState) =>
      appended(typeof notice === "function" ? notice(action) : success(notice), state),
  ]),
) as Rows<SuccessType | keyof SuccessDetails>;

/**
 * The text bound to each type is only the fallback: `failure` prefers the text of a common reason,
 * or the fields of an error record. Types in plainFailures share one default text.
 */
const failureRows = Object.fromEntries(
  [
    ...Object.entries(failureMessages),
    ...plainFailures.map((type) => [type, messages.defaultErrorMessage] as const),
  ].map(([type, message]) => [
    type,
    (action: Failure, state: SnackbarState) => appended(failure(message, action), state),
  ]),
) as Rows<FailureType>;

/**
 * The rules written out below must stay after the two spreads, because a later key replaces an
 * earlier one; placed before them, a generated rule of the same type would win.
 */
export const snackbar = slice(fields, {
  ...successRows,
  ...failureRows,
  // without its daemon, a wallet has no unlocked accounts
  LOCKACCOUNT_FAILED: (action, state) =>
    hasReason(action.error, "DAEMON_GONE") || hasReason(action.error, "OUTCOME_OPEN")
      ? state
      : appended(failure(messages.LOCKACCOUNT_FAILED, action), state),
  // Doesn't use `failure`: a timeout has its own text, and an error with a code shows that code,
  // so { code: "ECONNREFUSED" } reads "ECONNREFUSED" while the string "closed" gives the general
  // text.
  CONNECTDAEMON_FAILURE: ({ error, daemonTimeout }, state) => {
    const message = daemonTimeout ? messages.DAEMONCONNECTING_TIMEOUT : messages.DAEMONCONNECTING_ERROR;
    const code = errorCode(error);
    // The code goes into a copy, as the descriptor in `messages` is shared by all notices of its
    // kind.
    return appended({ type: "Error", message: code ? { ...message, defaultMessage: String(code) } : message }, state);
  },
  NEW_TRANSACTIONS_RECEIVED: ({ newlyMinedTransactions, newlyUnminedTransactions }, state) => {
    // A mined transaction takes precedence: mined ["a", "b"] with unmined ["c"] gives "b". Unmined
    // ones count only when none was mined, and with both lists empty the state stays as it is.
    const transaction = newlyMinedTransactions.at(-1) ?? newlyUnminedTransactions.at(-1);
    if (!transaction) return state;
    // A transaction is often reported twice, first unmined and then mined. The second report is
    // silent while the first notice is still listed, but gives a new notice once that one is gone.
    const isPending = ({ message }: SnackbarMessage) => "txHash" in message && message.txHash === transaction.txHash;
    if (state.messages.some(isPending)) return state;
    const type = kindOf(transaction);
    // Copies the transaction before replacing its type with the name, so the object in the action,
    // which other slices may also receive, isn't altered.
    const message = { ...transaction, type };
    return appended({ type, message, values: { message } }, state);
  },
  // their links would open the screens of a wallet that is closed
  SESSION_ENDED: (_, state) => ({ messages: state.messages.filter(({ message }) => !("txHash" in message)) }),
  // Replaces the whole list instead of appending, so earlier notices disappear.
  SNACKBAR_SIMPLE_MESSAGE: ({ message }) => ({ messages: [{ type: "SNACKBAR_SIMPLE_MESSAGE", message }] }),
  // The sender supplies the list that remains, which can still hold notices; an empty list removes
  // them all.
  SNACKBAR_DISMISS_MESSAGES: ({ newMessages }) => ({ messages: newMessages }),
} satisfies Rules<SnackbarState, SnackbarPayloads>);
