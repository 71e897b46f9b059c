/*
 * Runs the notification commands against a fake wallet and checks what reaches the store: the
 * lists, the newest block and the notices. Tests send data through a `StreamSource`, move the fake
 * clock past the 5 seconds of silence after which a batch is handled, and then read the state.
 * `openWallet` must come first, since it opens the transaction stream that `tell` and `block`
 * write to. Tests replace members of `answers` afterwards to change what the wallet replies from
 * then on.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { WalletBridge } from "#app/bridge.ts";
import type { TransactionNotification, TransactionRecord } from "#app/constants/records.ts";
import { heldCalls, openFakeWallet, StreamSource, testAccount, testTransaction } from "#test/page/fakeWallet.ts";
import { getBestBlockHeightAttempt } from "../core/bestBlock.ts";
import { getTransactions } from "../transactions/transactionPaging.ts";
import { accountNtfnsStart } from "./accountNotifications.ts";
import { listUnminedTransactions } from "./newTransactions.ts";
import { stopNotifcations, transactionNtfnsStart } from "./transactionNotifications.ts";

// Vitest hoists this call above the imports, so the commands under test already load the fake
// bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

beforeEach(() => {
  // Also replaces `Date`, so the silence timer and the code that reads `Date.now()` follow the
  // same clock.
  vi.useFakeTimers();
  // Keeps expected failures out of the test output, and lets the last test assert that nothing was
  // logged.
  vi.spyOn(console, "error").mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
});

type Changes = Parameters<typeof openFakeWallet>[1];

/**
 * Resolves once the transaction stream is open. Each opening adds a source, so the length of
 * `sources` counts the openings, and the last one is the current stream.
 */
const openWallet = async (changes: Changes = {}) => {
  const sources: StreamSource[] = [];
  const open = async () => {
    const source = new StreamSource();
    sources.push(source);
    return source.stream<never>();
  };
  // A mock, so that a test can read from its calls which accounts were asked for.
  const getBalance = vi.fn<WalletBridge["getBalance"]>(async (_service, number) => testAccount(number, ""));
  const answers: Partial<WalletBridge> = {
    transactionNotifications: open,
    getTransactions: async () => ({ mined: [], unmined: [] }),
    bestBlock: async () => ({ height: 100, hash: "" }),
    getTicketPrice: async () => ({ ticketPrice: 1, height: 1 }),
    getBalance,
    getAccounts: async () => ({ accountsList: [], currentBlockHash: "", currentBlockHeight: 1 }),
    getVSPTicketsByFeeStatus: async () => ({ ticketHashes: [] }),
    getServiceEndpoints: () => ({}) as never,
  };
  const opened = openFakeWallet(answers, changes);
  await opened.store.dispatch(transactionNtfnsStart());
  // Sends a notification on the newest stream; fields that a test leaves out are empty.
  const tell = (news: Partial<TransactionNotification>) => {
    const nothing = { attachedBlocks: [], detachedBlocks: [], detachedBlockHeaders: [], unminedTransactions: [] };
    sources.at(-1)!.send("data", { ...nothing, unminedTransactionHashes: [], ...news });
  };
  // The time is ten times the height, so block 102 has the time 1020 and the two values cannot be
  // confused in an assertion.
  const block = (height: number, ...transactions: TransactionRecord[]) =>
    tell({ attachedBlocks: [{ height, timestamp: height * 10, transactions } as never] });
  const grpc = () => opened.store.getState().grpc;
  const shown = () => grpc().recentRegularTransactions.map(({ txHash, height }) => `${txHash} ${height}`);
  return { ...opened, sources, tell, block, grpc, shown, getBalance };
};

it("handles the notifications once the daemon has sent none for 5 seconds: each transaction once, newest first", async () => {
  const { store, tell, block, shown, grpc, answers } = await openWallet();
  // After block 102, b and c are still unconfirmed, so the handler calls
  // `reviseTransactions(102)`. These answers agree with the notifications; otherwise the revision
  // could change the list that is checked below.
  answers.getTransactions = async (_service, start) =>
    start === -1
      ? { mined: [], unmined: [testTransaction("b"), testTransaction("c")] }
      : { mined: [testTransaction("e", 102)], unmined: [] };
  tell({ unminedTransactions: [testTransaction("a"), testTransaction("b")] });
  await vi.advanceTimersByTimeAsync(4000);
  tell({ unminedTransactions: [testTransaction("a"), testTransaction("c", -1, { timestamp: 2 })] });
  await vi.advanceTimersByTimeAsync(4000);
  block(101, testTransaction("a", 101), testTransaction("d", 101));
  block(102, testTransaction("e", 102));
  // The notifications arrive at 0, 4 and 8 seconds, and each restarts the wait of 5 seconds. The
  // batch is therefore due at 13 seconds: nothing is shown at 12.9, everything at 13.1.
  await vi.advanceTimersByTimeAsync(4900);
  expect(shown()).toEqual([]);
  await vi.advanceTimersByTimeAsync(200);
  expect(shown()).toEqual(["c -1", "b -1", "e 102", "a 101", "d 101"]);
  expect(grpc()).toMatchObject({ currentBlockHeight: 102, recentBlockTimestamp: 1020 });
  expect(store.getState().snackbar.messages).toMatchObject([{ message: { txHash: "e" } }]);
});

it("lists the wallet's own transactions before the daemon's notification, which then shows no second notice", async () => {
  const { store, tell, shown, answers } = await openWallet();
  answers.getTransactions = async () => ({ mined: [], unmined: [testTransaction("a")] });
  await store.dispatch(listUnminedTransactions());
  expect(shown()).toEqual(["a -1"]);
  expect(store.getState().snackbar.messages).toMatchObject([{ message: { txHash: "a" } }]);
  // Removes the first notice, so the empty list at the end proves that the notification added
  // none. The merge skips a because it is already among the unmined transactions.
  store.dispatch({ type: "SNACKBAR_DISMISS_MESSAGES", newMessages: [] });
  tell({ unminedTransactions: [testTransaction("a")] });
  await vi.advanceTimersByTimeAsync(6000);
  expect(shown()).toEqual(["a -1"]);
  expect(store.getState().snackbar.messages).toEqual([]);
});

it("shows a notice for a new transaction that the history has loaded before the notification", async () => {
  const { store, tell, grpc, answers } = await openWallet();
  answers.getTransactions = async () => ({ mined: [], unmined: [testTransaction("a")] });
  answers.streamTransactionMessages = async () => {};
  await store.dispatch(getTransactions(false, 10));
  // The history has put a in the loaded transactions, but that alone must not make it old: the
  // merge still treats a loaded transaction as new while it is pending and not among the unmined
  // ones.
  expect(grpc().regularTransactions.has("a")).toBe(true);
  tell({ unminedTransactions: [testTransaction("a")] });
  await vi.advanceTimersByTimeAsync(6000);
  expect(store.getState().snackbar.messages).toMatchObject([{ message: { txHash: "a" } }]);
});

it("reloads the balances that a block changes: of accounts that it pays, and of those whose coins mature", async () => {
  // Block 102 makes the heights 99, 101 and 102 due, which gives accounts 7, 3 and 4; 103 is still
  // ahead. Account 6 is added for its immature reward and account 2 for the credit, while 8 has
  // nothing maturing. Account 4 is listed twice but read once.
  const maturing = { 99: [7], 101: [3, 4], 102: [4], 103: [5] };
  const balances = [{ ...testAccount(6, "miner"), immatureReward: 1 }, testAccount(8, "idle")];
  const { block, getBalance, grpc } = await openWallet({ grpc: { maturingBlockHeights: maturing, balances } });
  const credits = [{ account: 2, index: 0, internal: false, amount: 1, address: "", outputScript: "" }];
  block(102, testTransaction("a", 102, { credits }));
  await vi.advanceTimersByTimeAsync(5000);
  expect(getBalance.mock.calls.map(([, account]) => account).sort()).toEqual([2, 3, 4, 6, 7]);
  expect(grpc().maturingBlockHeights).toEqual({ 103: [5] });
});

it("shows the transactions and balances even when the VSP fees cannot be read", async () => {
  const { block, shown, answers } = await openWallet();
  // The fees are read last, after the merge, and a failure is logged for each status instead of
  // ending the command.
  answers.getVSPTicketsByFeeStatus = async () => {
    throw new Error("no such list");
  };
  block(101, testTransaction("a", 101));
  await vi.advanceTimersByTimeAsync(5000);
  expect(shown()).toEqual(["a 101"]);
});

it("keeps one stream open, and loads what was missed after an interruption", async () => {
  const { store, sources, answers, shown, grpc } = await openWallet();
  // A second start while the stream is open must not open another, or each notification would be
  // handled twice.
  await store.dispatch(transactionNtfnsStart());
  expect(sources).toHaveLength(1);
  sources[0]!.send("error", new Error("Stream removed"));
  sources[0]!.send("end");
  expect(store.getState().notifications.transactionNtfns).toBeUndefined();
  answers.bestBlock = async () => ({ height: 103, hash: "" });
  answers.getTransactions = async (_service, start) =>
    start === -1 ? { mined: [], unmined: [testTransaction("a")] } : { mined: [testTransaction("b", 102)], unmined: [] };
  // Long enough for the pause before reopening and then the 5 seconds of silence, since missed
  // news goes through the same batch as notifications.
  await vi.advanceTimersByTimeAsync(10_100);
  expect(sources).toHaveLength(2);
  expect(shown()).toEqual(["a -1", "b 102"]);
  expect(grpc().currentBlockHeight).toBe(103);
});

it("keeps the newest block when the answer about missed blocks arrives later", async () => {
  const { answers, sources, block, grpc } = await openWallet();
  // Holds back the reply about the best block. Its question is numbered when the stream reopens,
  // before block 102 arrives, so the late answer of 101 counts as outdated and the height stays
  // 102.
  const { call, asked } = heldCalls<[], { height: number; hash: string }>();
  answers.bestBlock = call;
  sources[0]!.send("end");
  await vi.advanceTimersByTimeAsync(5000);
  block(102);
  await vi.advanceTimersByTimeAsync(5000);
  asked[0]!.answer({ height: 101, hash: "" });
  await vi.advanceTimersByTimeAsync(5000);
  expect(grpc().currentBlockHeight).toBe(102);
});

it("keeps the newest block when an older one was announced before, but is handled later", async () => {
  const { store, answers, block, grpc } = await openWallet();
  block(101);
  answers.bestBlock = async () => ({ height: 103, hash: "" });
  await store.dispatch(getBestBlockHeightAttempt());
  expect(grpc().currentBlockHeight).toBe(103);
  await vi.advanceTimersByTimeAsync(5000);
  // Block 101 was announced before the question that returned 103, so its height is ignored. Its
  // time is still taken: 101 * 10 = 1010.
  expect(grpc()).toMatchObject({ currentBlockHeight: 103, recentBlockTimestamp: 1010 });
});

it("shows one notice when the stream cannot be reopened", async () => {
  const { store, answers } = await openWallet();
  answers.transactionNotifications = async () => {
    throw new Error("14 UNAVAILABLE");
  };
  // Ends the stream through the object kept in the store; every attempt to reopen it then fails
  // for a minute, yet only one notice may appear.
  store.getState().notifications.transactionNtfns!.emit("end");
  await vi.advanceTimersByTimeAsync(60_000);
  expect(store.getState().snackbar.messages).toMatchObject([{ message: { id: "transactionNotifications.lost" } }]);
});

it("stops when its wallet closes, and passes nothing on to the next wallet", async () => {
  const { store, sources, tell, shown } = await openWallet();
  store.dispatch({ type: "SESSION_OPENED" });
  store.dispatch({ type: "GETWALLETSERVICE_SUCCESS", walletService: "next wallet" });
  await store.dispatch(transactionNtfnsStart());
  tell({ unminedTransactions: [testTransaction("a")] });
  // Closes the second wallet while its batch is still waiting. The wait belongs to the session, so
  // a is never listed.
  store.dispatch({ type: "SESSION_OPENED" });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(sources.at(-1)!.isCancelled).toBe(true);
  expect(shown()).toEqual([]);
});

it("stops both streams without a notice, and reopens neither", async () => {
  const { store, sources, answers } = await openWallet();
  // Both streams now come from the same function, so `sources` holds the transaction stream first
  // and the account stream second.
  answers.accountNotifications = answers.transactionNotifications as never;
  await store.dispatch(accountNtfnsStart());
  store.dispatch(stopNotifcations());
  await vi.advanceTimersByTimeAsync(10_000);
  // Exactly two entries: a reopened stream would have added a third within these 10 seconds.
  expect(sources.map(({ isCancelled }) => isCancelled)).toEqual([true, true]);
  expect(store.getState().notifications).toEqual({ transactionNtfns: undefined, accountNtfns: undefined });
  expect(console.error).not.toHaveBeenCalled();
});
