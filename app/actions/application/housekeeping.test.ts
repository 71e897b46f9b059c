/*
 * Runs `abandonTransactionAttempt` against a fake wallet, whose answers a test can hold back or
 * replace midway. The command remembers the path at its start and goes back only if the wallet
 * agreed and that path is still shown. The tests cover a user who leaves early, a refusal and a
 * success, and follow both transaction lists in the state.
 */
import { expect, it, vi } from "vitest";
import { heldCalls, openFakeWallet, testAccount, testTransaction } from "#test/page/fakeWallet.ts";
import { newTransactionsReceived } from "../notifications/newTransactions.ts";
import { abandonTransactionAttempt } from "./housekeeping.ts";
import { goToTransactionHistory } from "./navigation.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

it("stays on the page that the user has opened while the transaction was abandoned", async () => {
  const { call, asked } = heldCalls<unknown[], void>();
  const { store, history } = openFakeWallet({ abandonTransaction: call, getServiceEndpoints: () => ({}) as never });
  // Not awaited: the request stays open until `answer` is called, which leaves time to change the
  // page in between.
  const abandoning = store.dispatch(abandonTransactionAttempt("a"));
  store.dispatch(goToTransactionHistory());
  asked[0]!.answer();
  await abandoning;
  expect(history.location.pathname).toBe("/transactions/history");
});

it("forgets an abandoned transaction and leaves its page; a refused one keeps its page open", async () => {
  const { store, history, answers } = openFakeWallet({
    getServiceEndpoints: () => ({}) as never,
    getBalance: async () => testAccount(0, ""),
    getVSPTicketsByFeeStatus: async () => ({ ticketHashes: [] }),
    abandonTransaction: async () => {
      throw new Error("mined already");
    },
  });
  const shown = () => {
    const { regularTransactions, recentRegularTransactions } = store.getState().grpc;
    return [regularTransactions, recentRegularTransactions].map((list) => Array.from(list, ({ txHash }) => txHash));
  };
  await store.dispatch(newTransactionsReceived([], [testTransaction("a"), testTransaction("b")]));
  // Puts a page on top of /wallet, so that going back has a visible effect.
  store.dispatch(goToTransactionHistory());
  // The refusal is logged, not thrown, so this resolves although nothing was abandoned.
  await store.dispatch(abandonTransactionAttempt("a"));
  expect(shown()).toEqual([
    ["a", "b"],
    ["a", "b"],
  ]);
  expect(history.location.pathname).toBe("/transactions/history");

  answers.abandonTransaction = async () => {};
  await store.dispatch(abandonTransactionAttempt("a"));
  expect(history.location.pathname).toBe("/wallet");
  // A later notification is merged into the lists and must not bring "a" back.
  await store.dispatch(newTransactionsReceived([testTransaction("c", 101)], []));
  expect(shown()).toEqual([
    ["b", "c"],
    ["b", "c"],
  ]);
});
