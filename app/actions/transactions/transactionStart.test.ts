/*
 * Opens a fake wallet with 900 payments above three older tickets, and checks the two stages of
 * the start: a limited first load, then a delayed search that fills only the overview's ticket
 * list.
 */
import { expect, it, vi } from "vitest";
import { bought, putHistory, received } from "#test/page/fakeHistory.ts";
import { openFakeWallet } from "#test/page/fakeWallet.ts";
import { getStartupTransactions } from "./transactionStart.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
vi.mock("#app/middleware/walletHistory.ts", () => import("#test/page/fakeHistory.ts"));

const at = (height: number) => ({ height, timestamp: height });

it("loads the newest transactions at the start, and looks for older tickets once the first screen is shown", async () => {
  // The search waits on a timer, so the clock must be faked before the command sets it.
  vi.useFakeTimers();
  const tickets = [3, 5, 7].map((height) => bought(at(height), { price: 1 }));
  const payments = Array.from({ length: 900 }, (_, i) => received(at(10 + Math.floor(i / 10)), 1));
  putHistory([...tickets, ...payments]);
  const { store } = openFakeWallet({
    // These answers hold only payments, so the tickets can't appear in the first stage.
    getTransactions: async (_service, from, _to, count) => ({
      mined:
        from < 0
          ? []
          : payments
              .filter(({ height }) => height <= from)
              .toReversed()
              .slice(0, count),
      unmined: [],
    }),
    getTicket: () => Promise.reject("5 NOT_FOUND"),
    getServiceEndpoints: () => ({}) as never,
  });
  const shown = () => store.getState().grpc.recentStakeTransactions.map(({ height }) => height);
  await store.dispatch(getStartupTransactions());
  // Four requests of 50 reach the limit of 200, while the ticket list is still empty.
  expect(store.getState().grpc.regularTransactions.size).toBe(200);
  expect(shown()).toEqual([]);
  await vi.advanceTimersByTimeAsync(3000);
  expect(shown()).toEqual([7, 5, 3]);
  vi.useRealTimers();
});
