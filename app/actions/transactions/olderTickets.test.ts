/*
 * Runs `findOlderTickets` against a fake wallet holding three tickets at fixed heights below a tip
 * of 9500. The fake `getTickets` answers by block range, so the number of its calls shows how far
 * back the search went. The rest follows what the selectors report as the store changes: tickets
 * found by the search have to survive changes to the transaction list, and give way once the list
 * knows better.
 */
import { expect, it, vi } from "vitest";
import type { TicketRecord } from "#app/constants/records.ts";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { hasTicketFeeError, ticketsFilter, unspentTickets } from "#app/selectors/index.ts";
import { bought } from "#test/page/fakeHistory.ts";
import { openFakeWallet } from "#test/page/fakeWallet.ts";
import { findOlderTickets } from "./olderTickets.ts";
import { changeTicketsFilter } from "./transactionPaging.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

const ticket = (height: number, status: TicketRecord["status"]) => {
  const record = bought({ height, timestamp: height }, { price: 1 });
  const block = { hash: "00".repeat(32), height, timestamp: height };
  return { status, block, ticket: { ...record, vspHost: "https://vsp" }, spender: {} } as unknown as TicketRecord;
};

const openWallet = (counts?: { live: number; voted?: number }) => {
  const history = [ticket(4000, "live"), ticket(5000, "voted"), ticket(9000, "live")];
  const [deep] = history;
  // Both ends count, as in the search, whose ranges meet without overlapping: 7501 to 9500, then
  // 3501 to 7500. The voted ticket is returned too, so the search itself has to drop it.
  const getTickets = vi.fn(async (_service: string, from: number, to: number) =>
    history.filter(({ block }) => block!.height >= from && block!.height <= to),
  );
  const none = { ownMempoolTix: 0, immature: 0, voted: 0, missed: 0, revoked: 0, expired: 0, unspent: 0 };
  // Without counts there is no stake info at all, which the search treats as an infinite number of
  // missing tickets.
  const info = counts && { ...none, ...counts };
  const { store } = openFakeWallet(
    { getTickets, getServiceEndpoints: () => ({}) as never },
    {
      settings: { currentSettings: { network: "testnet", spvMode: false } as never },
      grpc: { currentBlockHeight: 9500, getStakeInfoResponse: info as never },
      vsp: { vspTickets: { 2: [deep!.ticket.txHash!] } },
    },
  );
  const found = () => unspentTickets(store.getState()).map(({ height }) => height);
  return { store, getTickets, found, deep: deep!.ticket.txHash! };
};

it("finds unspent tickets at any depth, and keeps them while the list is loaded in another order", async () => {
  const { store, found, deep } = openWallet({ live: 2 });
  await store.dispatch(findOlderTickets());
  expect(found()).toEqual([9000, 4000]);
  expect(hasTicketFeeError(store.getState())).toBe(true);
  // The found tickets are kept in `olderTickets`, apart from the list, so that the list can still
  // load them in its own order.
  expect(store.getState().grpc.stakeTransactions.size).toBe(0);

  // the list reaches the ticket, and is then reloaded from its start
  const reached = store.getState().grpc.olderTickets.get(deep) as NormalizedStakeTransaction;
  store.dispatch({ type: "GETTRANSACTIONS_COMPLETE", stakeTransactions: [reached] });
  // The ticket is now in both places but must be reported once.
  expect(found()).toEqual([4000, 9000]);
  store.dispatch(changeTicketsFilter({ ...ticketsFilter(store.getState()), listDirection: "asc" }));
  expect(found().sort()).toEqual([4000, 9000]);

  // The same transaction with a newer status has to override the copy found earlier. The ticket at
  // 9000 is still unspent, so the fee error came from the deep one alone.
  const voted = { ...reached, status: "voted" as const };
  store.dispatch({ type: "TRANSACTIONS_REVISED", gone: [], regularTransactions: [], stakeTransactions: [voted] });
  expect(found()).toEqual([9000]);
  expect(hasTicketFeeError(store.getState())).toBe(false);
});

// With 1000 voted tickets but none live, nothing is missing. One missing ticket is found at 9000
// in the first range. An unknown count goes on through 7501 to 9500, 3501 to 7500 and the
// remainder down to the lowest possible height.
it.each([
  { what: "nothing when all are loaded", counts: { live: 0, voted: 1000 }, reads: 0 },
  { what: "every block while the number of tickets is unknown", counts: undefined, reads: 3 },
  { what: "no further than the last that is missing", counts: { live: 1 }, reads: 1 },
])("reads $what", async ({ counts, reads }) => {
  const { store, getTickets } = openWallet(counts);
  await store.dispatch(findOlderTickets());
  expect(getTickets).toHaveBeenCalledTimes(reads);
});
