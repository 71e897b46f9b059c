// @vitest-environment happy-dom
import { act, cleanup, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { TransactionRecord } from "#app/constants/records.ts";
import { eventually } from "#test/eventually.ts";
import { putBridge } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";
import { putHistory } from "#test/page/fakeHistory.ts";
import { testTransaction } from "#test/page/fakeWallet.ts";
import { HistoryTab } from "./HistoryTab.tsx";

/**
 * Hoisted because `vi.mock` factories run before the rest of the module. `calls` counts the
 * requests for history, and `before` lets a test hold a request back or make it fail.
 */
const history = vi.hoisted(() => ({ calls: 0, before: async () => {} }));

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
// Wraps the fake history: a request is counted before it waits, so a held or failed one counts
// too.
vi.mock("#app/middleware/walletHistory.ts", async () => {
  const { streamHistory } = await import("#test/page/fakeHistory.ts");
  return {
    streamHistory: async (...args: Parameters<typeof streamHistory>) => {
      history.calls++;
      await history.before();
      return streamHistory(...args);
    },
  };
});

beforeEach(() => {
  // The fake clock also moves on with real time, so that waiting queries and the pause of the
  // filter finish without being advanced by hand.
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval"] });
});
afterEach(() => {
  // Unmounts while the fake timers are still in place, so that components clear the timers they
  // started.
  cleanup();
  vi.useRealTimers();
  history.before = async () => {};
  history.calls = 0;
});

/** Runs all fake timers and pending promises. */
const aMinutePasses = () => act(() => vi.advanceTimersByTimeAsync(60_000));

const HEIGHT = 4000;

/** Creates one transaction for each block. */
const chain = Array.from({ length: HEIGHT }, (_, i): TransactionRecord => {
  // Amount and height both follow the block: index 0 becomes block 1 with amount 1.
  const credit = { index: 0, account: 0, internal: false, amount: i + 1, address: "", outputScript: "" };
  return testTransaction(`block ${i + 1}`, i + 1, { credits: [credit], timestamp: 1_790_000_000 + i });
});

/** Elements have no height in this test, so the end of the list is always visible. */
const draw = (path = "/transactions/history") => {
  putHistory(chain);
  // The wallet call itself returns nothing, so the rows of these tests come from the fake
  // `streamHistory`.
  const getTransactions = async () => ({ mined: [], unmined: [] });
  putBridge({ wallet: { getTransactions, getServiceEndpoints: () => ({}) as never } });
  const drawn = drawPage(<HistoryTab />, {
    path,
    state: { grpc: { walletService: "wallet", currentBlockHeight: HEIGHT } },
  });
  // `heights` reads the store rather than the screen, so it also works after the page is
  // unmounted.
  return { ...drawn, heights: () => Array.from(drawn.store.getState().grpc.regularTransactions, (tx) => tx.height) };
};

const atEnd = () => screen.findByText("No more transactions.");
const oldestFirst = chain.map(({ height }) => height);

it("reads the whole history for a search without matches, with few requests", async () => {
  const { user } = draw();
  await user.type(screen.getByPlaceholderText("Filter by Address or Hash"), "nowhere");
  expect(await screen.findByText("No Transactions Found")).toBeTruthy();
  // `readAhead` asks for at least as many transactions as the list already holds, up to 2000, so
  // the 4000 blocks take few requests.
  expect(history.calls).toBeLessThan(20);
});

it("drops a page that was requested in another sort order", async () => {
  let goOn = () => {};
  // Each request stores its own resolver in `goOn`, which keeps the first page pending while the
  // order changes.
  history.before = () => new Promise((resolve) => (goOn = resolve));
  const { user, heights } = draw();
  await user.click(screen.getAllByRole("button", { name: "EyeFilterMenu" })[0]!);
  await user.click(screen.getByRole("button", { name: "Oldest" }));
  await aMinutePasses();
  // Comes before `goOn`, or the next request would be held back as well.
  history.before = async () => {};
  goOn();
  await atEnd();
  expect(heights()).toEqual(oldestFirst);
});

it("does not retry after an error until the user asks for it", async () => {
  history.before = async () => {
    throw new Error("the wallet is busy");
  };
  const { user, heights } = draw();
  await eventually(() => expect(history.calls).toBeGreaterThan(0));
  await aMinutePasses();
  // Still one call after a minute: neither a timer nor a new drawing has repeated the failed
  // request.
  expect(history.calls).toBe(1);
  history.before = async () => {};
  await user.click(screen.getByRole("button", { name: "Loading more transactions..." }));
  await atEnd();
  expect(heights()).toHaveLength(HEIGHT);
});

it("stops loading when the tab is left", async () => {
  let goOn = () => {};
  history.before = () => new Promise((resolve) => (goOn = resolve));
  const { unmount, heights } = draw();
  await eventually(() => expect(history.calls).toBe(1));
  unmount();
  goOn();
  // The page that was already requested still reaches the store; what must not happen is a request
  // for the next one.
  await eventually(() => expect(heights().length).toBeGreaterThan(0));
  await aMinutePasses();
  expect(history.calls).toBe(1);
});

it("opens a transaction also after the menu has opened the page of this tab", async () => {
  const { user, history: places } = draw("/transactions");
  // Only the last block contains this text, so a single link is left to click.
  await user.type(screen.getByPlaceholderText("Filter by Address or Hash"), `block ${HEIGHT}`);
  await user.click(await screen.findByRole("link", { name: /TAV/ }));
  expect(places.location.pathname).toBe(`/transactions/history/block ${HEIGHT}`);
});
