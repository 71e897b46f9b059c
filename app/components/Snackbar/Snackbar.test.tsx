// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { dispatchSingleMessage } from "#app/actions/SnackbarActions.ts";
import type { TransactionNotice } from "#app/reducers/snackbar.ts";
import { drawPage } from "#test/page/draw.tsx";
import { Snackbar } from "./index.ts";

// Importing the snackbar's modules also loads the wallet bridge, which the tests replace with an
// empty object.
vi.mock("#app/bridge.ts", () => ({ wallet: {} }));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * The text doubles as the key, so texts within one test have to differ.
 */
const notice = (text: string, type = "Success") => ({
  type,
  message: { id: `test.${text}`, defaultMessage: text },
  key: text,
});

const draw = (...texts: string[]) =>
  drawPage(<Snackbar />, { state: { snackbar: { messages: texts.map((t) => notice(t)) } } });

/**
 * The texts of the notices from top to bottom, oldest first.
 */
const cards = () =>
  Array.from(screen.getByRole("region", { name: "Notifications" }).children, ({ textContent }) => textContent);
/**
 * Wrapped in act, so that React has drawn the effects of the timers before the next check.
 */
const wait = (ms: number) => act(() => void vi.advanceTimersByTime(ms));

it("shows each notice for five seconds, beginning with the oldest", () => {
  draw("first", "second");
  wait(4999);
  expect(cards()).toEqual(["first", "second"]);
  wait(1);
  expect(cards()).toEqual(["second"]);
  // The second notice gets its own five seconds from the moment the first one goes, not from its
  // arrival.
  wait(4999);
  expect(cards()).toEqual(["second"]);
  wait(1);
  expect(cards()).toEqual([]);
});

it("the timer is paused while a notice is hovered", () => {
  draw("first");
  wait(3000);
  // The text's parent is the card that carries the mouse handlers.
  const card = screen.getByText("first").parentElement!;
  fireEvent.mouseEnter(card);
  wait(60_000);
  expect(cards()).toEqual(["first"]);
  fireEvent.mouseLeave(card);
  // Three seconds had passed before the pause, so two remain: 1999 ms and then 1 ms. The minute of
  // hovering does not count.
  wait(1999);
  expect(cards()).toEqual(["first"]);
  wait(1);
  expect(cards()).toEqual([]);
});

it("a notice that arrives meanwhile neither extends the oldest one's time nor disappears with it", () => {
  const { store } = draw("first");
  wait(3500);
  act(() => void store.dispatch({ type: "RENAMEACCOUNT_SUCCESS" }));
  // 3500 + 1500 ms completes the first notice's five seconds, while the new one has been on screen
  // for only 1500 ms.
  wait(1500);
  expect(cards()).toEqual(["Successfully renamed account."]);
});

it("a simple message replaces all notices", () => {
  const { store } = draw("first", "second");
  act(() => void store.dispatch(dispatchSingleMessage({ id: "test.only", defaultMessage: "only" })));
  expect(cards()).toEqual(["only"]);
});

it("a new transaction shows its amount and fee, and links to its details", () => {
  const message = { txHash: "ab12", type: "sent", txAmount: 150_000_000, txFee: 2540 } as TransactionNotice;
  const { history } = drawPage(<Snackbar />, {
    state: { snackbar: { messages: [{ type: "sent", message, key: "tx" }] } },
  });
  // The texts of the card's parts are joined without spaces; the fee of 2540 units is 0.0000254
  // coins.
  expect(cards()).toEqual(["New Transaction, Sent1.50000 TAVTransaction Fee0.0000254 TAVSee Transaction Detailsab12"]);
  fireEvent.click(screen.getByRole("link", { name: "ab12" }));
  // Following the link also dismisses the notice, so both the path and the empty stack are
  // checked.
  expect([history.location.pathname, cards()]).toEqual(["/transactions/history/ab12", []]);
});
