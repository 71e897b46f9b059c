/*
 * Follows a renamed account through the places that keep its name: the balances, the loaded
 * transactions and the auto-buyer's settings. Each test opens a fake wallet, dispatches
 * `renameAccountAttempt` and reads the store afterwards. The first also makes the daemon's answer
 * fail, so the rename has to be confirmed from the account list; the second checks what is written
 * to the wallet's configuration.
 */
import { expect, it, vi } from "vitest";
import { buyerAccount } from "#app/selectors/index.ts";
import { memoryConfig } from "#test/page/bridge.ts";
import { openFakeWallet, testAccount, testTransaction } from "#test/page/fakeWallet.ts";
import { newTransactionsReceived } from "../notifications/newTransactions.ts";
import { saveAutoBuyerSettings } from "../VSPActions.ts";
import { renameAccountAttempt } from "./accountNames.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

it("shows an account's new name at once, also in listed transactions and when the daemon's answer is lost", async () => {
  const { store } = openFakeWallet(
    {
      getServiceEndpoints: () => ({}) as never,
      getBalance: async () => testAccount(0, ""),
      getVSPTicketsByFeeStatus: async () => ({ ticketHashes: [] }),
      getStakeInfo: async () => ({}) as never,
      getTicket: async () => ({ ticket: {}, status: "live" }) as never,
      // The rename reports a dropped connection, while `getAccounts` below already lists account 1
      // as "holidays". The command must take that as success.
      renameAccount: () => Promise.reject("14 UNAVAILABLE: Connection dropped"),
      getAccounts: async () => ({ accountsList: [{ accountNumber: 1, accountName: "holidays" }] }) as never,
    },
    { grpc: { balances: [testAccount(0, "default"), testAccount(1, "savings")] } },
  );
  // The payment goes from account 1 to account 0, so it carries both names: one must change and
  // the other must stay.
  const credits = [{ account: 0, index: 0, internal: false, amount: 2, address: "", outputScript: "" }];
  const debits = [{ previousAccount: 1, previousAmount: 1, index: 0 }];
  const ticket = testTransaction("ticket", 101, { txType: "ticket", type: 1, isStake: true, debits });
  await store.dispatch(newTransactionsReceived([testTransaction("payment", 101, { credits, debits }), ticket], []));

  // The names are checked without waiting for the delayed `RENAMEACCOUNT_SUCCESS`.
  await store.dispatch(renameAccountAttempt(1, "holidays"));
  const { balances, regularTransactions, stakeTransactions, recentRegularTransactions } = store.getState().grpc;
  expect(balances.map(({ accountName }) => accountName)).toEqual(["default", "holidays"]);
  expect(stakeTransactions.get("ticket")?.accountName).toBe("holidays");
  // The payment is held in the map and in the recent list, and both must show the new name.
  for (const payment of [regularTransactions.get("payment"), recentRegularTransactions[0]]) {
    expect(payment).toMatchObject({
      txAccountName: "default",
      txInputs: [{ accountName: "holidays" }],
      txOutputs: [{ accountName: "default" }],
    });
  }
});

it("the auto-buyer keeps buying from its account after the account is renamed", async () => {
  const config = memoryConfig();
  const balances = [testAccount(0, "default"), testAccount(1, "savings")];
  const { store } = openFakeWallet(
    { renameAccount: async () => ({}) as never, getWalletCfg: () => config as never },
    { grpc: { balances }, daemon: { walletName: "alice" } },
  );
  store.dispatch(saveAutoBuyerSettings({ atomValue: 5 }, { name: "savings" }, 3));
  // Account 0 is not the buyer's, so this rename must leave the buyer's settings alone.
  await store.dispatch(renameAccountAttempt(0, "first"));
  await store.dispatch(renameAccountAttempt(1, "holidays"));
  // The settings hold a name, and it must still lead to account number 1.
  expect(buyerAccount(store.getState())?.value).toBe(1);
  // Only the name changes: the balance of 5 and the fee limit of 3 are written back as they were
  // saved.
  expect(config.values.autobuyer_settings).toEqual({ balanceToMaintain: 5, account: "holidays", maxFeePercentage: 3 });
});
