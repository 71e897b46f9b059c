/** The two notification streams for new transactions and accounts while a wallet is open. */
import type { AccountNotification, StreamedResponse, TransactionNotification } from "#app/constants/records.ts";
import { type Bare, none, type Rules, type StateOf, slice } from "./core/slice.ts";

/**
 * Both streams stand under `wallet` and not under `application`, because they belong to one open
 * wallet: the reducer tests expect a started transaction stream to be gone from the state after
 * CLOSEWALLET_SUCCESS or SESSION_OPENED.
 */
const fields = {
  application: {},
  wallet: {
    transactionNtfns: none<StreamedResponse<TransactionNotification>>(),
    accountNtfns: none<StreamedResponse<AccountNotification>>(),
  },
};

/**
 * Derived from `fields`, so a field added there is in the type as well and the two cannot drift
 * apart.
 */
export type NotificationsState = StateOf<typeof fields>;

/**
 * A start brings the stream itself, so that code with access to the state can reach it later; an
 * end needs no payload.
 */
export type NotificationsPayloads = {
  TRANSACTIONNTFNS_START: { transactionNtfns: StreamedResponse<TransactionNotification> };
  TRANSACTIONNTFNS_END: Bare;
  ACCOUNTNTFNS_START: { accountNtfns: StreamedResponse<AccountNotification> };
  ACCOUNTNTFNS_END: Bare;
};

/**
 * `satisfies` checks the rules against the state and the payloads, yet keeps the literal's own
 * narrower type for `slice`.
 */
export const notifications = slice(fields, {
  // A function, since the new value comes from the action; the end has a fixed result and is a
  // plain object. The rules only store or drop the reference: cancelling the stream is not part of
  // them.
  TRANSACTIONNTFNS_START: ({ transactionNtfns }) => ({ transactionNtfns }),
  TRANSACTIONNTFNS_END: { transactionNtfns: undefined },
  // Independent of the rules above: ending one stream leaves the other in the state.
  ACCOUNTNTFNS_START: ({ accountNtfns }) => ({ accountNtfns }),
  ACCOUNTNTFNS_END: { accountNtfns: undefined },
} satisfies Rules<NotificationsState, NotificationsPayloads>);
