/*
 * Checks which notices the store holds after a series of actions, by dispatching them to a real
 * store and reading the snackbar's messages. Every call builds its own store, so no notice carries
 * over from one test to the next. The table compares the finished English text of single outcomes,
 * formatted with react-intl from the message and its values. The later tests look at the stored
 * notices themselves, where order, removal, duplicates and the type of a transaction matter.
 */
import { createIntl } from "react-intl";
import { expect, it } from "vitest";
import { type Action, configureStore, createPageHistory } from "#app/store/index.ts";
import type { NormalizedRegularTransaction, NormalizedStakeTransaction } from "./grpc/normalizedTransactions.ts";
import type { SnackbarMessage } from "./snackbar.ts";

/**
 * Dispatches in the given order, which matters to the tests on duplicates and removal, and returns
 * the notices left at the end.
 */
const noticesAfter = (...actions: Action[]): SnackbarMessage[] => {
  const store = configureStore({}, createPageHistory());
  for (const action of actions) store.dispatch(action);
  return store.getState().snackbar.messages;
};

const intl = createIntl({
  locale: "en",
  // No translations are loaded, so a missing one is tolerated and the default English text is
  // used. Any other error, such as a placeholder without a value, is thrown and fails the test.
  onError: (error) => {
    if (error.code !== "MISSING_TRANSLATION") throw error;
  },
});
/**
 * Text messages have an `id` and are formatted; a transaction notice has none and is returned as
 * it is.
 */
const shown = ({ message, values }: SnackbarMessage) =>
  "id" in message ? intl.formatMessage(message, values as Record<string, string>) : message;

// Each row holds an action, the expected type and the expected text. The errors come as Error
// objects, plain strings and objects with their own toString, since failures can carry each of
// these.
it.each<[Action, string, string]>([
  [{ type: "SETTINGS_SAVE", settings: {} as never }, "Success", "Settings saved successfully."],
  [{ type: "EXPORT_COMPLETED", filename: "/a.csv" }, "Success", "Export of file ‘/a.csv’ completed!"],
  [
    { type: "PURCHASETICKETS_SUCCESS", purchaseTicketsResponse: { ticketHashes: ["a", "b"] } as never },
    "Success",
    "You bought  2 tickets ",
  ],
  [
    { type: "TRZ_TOGGLEPINPROTECTION_SUCCESS", clearProtection: true, deviceLabel: "Mine" },
    "Success",
    "Pin protection has been disabled in Trezor Mine",
  ],
  [{ type: "SIGNTX_FAILED", error: new Error("no coins") }, "Error", "Error: no coins"],
  [
    { type: "LOCKACCOUNT_FAILED", error: { code: 2, toString: () => "2 UNKNOWN: busy" } },
    "Error",
    "Failed to lock account: 2 UNKNOWN: busy",
  ],
  [
    { type: "CHANGEPASSPHRASE_FAILED", error: "2 UNKNOWN: invalid passphrase for master key" },
    "Error",
    "Wrong private passphrase entered.",
  ],
  [
    { type: "LNWALLET_OPENCHANNEL_FAILED", error: "2 UNKNOWN: bob refuses: no\n\nYour coins are in danger" },
    "Error",
    "Unable to open channel: 2 UNKNOWN: bob refuses: no Your coins are in danger",
  ],
  [{ type: "PUBLISHUNMINEDTRANSACTIONS_FAILED", error: "offline" }, "Error", "offline"],
  [{ type: "EXPORT_ERROR" }, "Error", ""],
  [
    { type: "SETBALLOTDVOTECHOICE_SINGLE_FAILED", host: "vsp.example", error: "refused" },
    "Error",
    "Set ballotd vote choice failed on vsp.example. refused",
  ],
  [{ type: "CONNECTDAEMON_FAILURE", error: { code: "ECONNREFUSED" } }, "Error", "ECONNREFUSED"],
  [{ type: "CONNECTDAEMON_FAILURE", error: "closed" }, "Error", "Error connecting to daemon"],
])("notice %#, $1: $2", (action, type, text) => {
  const [notice] = noticesAfter(action);
  // The key is `ntf` followed by a Math.random() value, as in ntf0.42, so only its beginning can
  // be checked.
  expect(notice).toMatchObject({ type, key: expect.stringMatching(/^ntf0/) });
  expect(shown(notice!)).toBe(text);
});

// The same action with "2 UNKNOWN: busy" does give a notice in the table above; here the reason
// for the failure makes the rule return the state unchanged.
it("shows no notice for accounts that can't be locked because the wallet's daemon has exited", () => {
  const error = { code: 14, toString: () => "14 UNAVAILABLE: Connection dropped" };
  expect(noticesAfter({ type: "LOCKACCOUNT_FAILED", error })).toEqual([]);
});

// Unlike the errors in the table that bring their own toString, this object has nothing readable
// but its fields, so each becomes one "field: value" entry.
it("lists the fields of an error that has no text", () => {
  const [notice] = noticesAfter({ type: "DEX_USER_FAILED", error: { code: 5, details: "gone" } });
  expect(notice).toMatchObject({
    message: { id: "snackbar.errorObject" },
    values: { error: ["code: 5", "details: gone"] },
  });
});

/**
 * Builds a batch from two lists of hashes. The other lists stay empty because the snackbar's rule
 * reads only the newly mined and newly unmined ones.
 */
const received = (mined: string[], unmined: string[]): Action => {
  const sent = (txHash: string) => ({ txHash, height: 1, txDirection: "sent" }) as NormalizedRegularTransaction;
  return {
    type: "NEW_TRANSACTIONS_RECEIVED",
    newlyMinedTransactions: mined.map(sent),
    newlyUnminedTransactions: unmined.map(sent),
    unminedTransactions: [],
    recentRegularTransactions: [],
    recentStakeTransactions: [],
    regularTransactions: [],
    stakeTransactions: [],
  };
};

// The first batch gives "b", the last mined one, and passes over "c". The second gives nothing, as
// "b" already has a notice. The third gives "c", which never had one.
it("shows one notice for the last transaction of each batch", () => {
  const notices = noticesAfter(received(["a", "b"], ["c"]), received([], ["b"]), received([], ["c"]));
  expect(notices.map(({ type, message }) => [type, "txHash" in message && message.txHash])).toEqual([
    ["sent", "b"],
    ["sent", "c"],
  ]);
});

// Only the notice of "a" carries a txHash, so the error remains after SESSION_ENDED.
it("removes the notices that link to a wallet's transactions when that wallet closes, and no others", () => {
  const notices = noticesAfter(received(["a"], []), { type: "SIGNTX_FAILED", error: "no" }, { type: "SESSION_ENDED" });
  expect(notices.map(({ type }) => type)).toEqual(["Error"]);
});

// The numeric type 2 is looked up as "vote", and the name replaces the number inside the stored
// message as well.
it("names a vote by its kind", () => {
  const vote = { txHash: "v", height: 1, isStake: true, type: 2, txType: "vote" } as NormalizedStakeTransaction;
  const [notice] = noticesAfter({ ...received([], []), newlyMinedTransactions: [vote] } as Action);
  expect(notice).toMatchObject({ type: "vote", message: { txHash: "v", type: "vote" } });
});

// toEqual, unlike toMatchObject, also proves that the simple message has no key.
it("replaces all other notices with a simple message", () => {
  const message = { id: "a", defaultMessage: "Not here" };
  const notices = noticesAfter(received(["a"], []), { type: "SNACKBAR_SIMPLE_MESSAGE", message });
  expect(notices).toEqual([{ type: "SNACKBAR_SIMPLE_MESSAGE", message }]);
});
