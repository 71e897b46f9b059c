// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { dispatchSingleMessage } from "#app/actions/SnackbarActions.ts";
import type { TransactionNotice } from "#app/reducers/snackbar.ts";
import { drawPage } from "#test/page/draw.tsx";
import { Snackbar } from "./index.ts";

vi.mock("#app/bridge.ts", () => ({ wallet: {} }));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const notice = (text: string, type = "Success") => ({
  type,
  message: { id: `test.${text}`, defaultMessage: text },
  key: text,
});

const draw = (...texts: string[]) =>
  drawPage(<Snackbar />, { state: { snackbar: { messages: texts.map((t) => notice(t)) } } });

const cards = () =>
  Array.from(screen.getByRole("region", { name: "Notifications" }).children, ({ textContent }) => textContent);
const wait = (ms: number) => act(() => void vi.advanceTimersByTime(ms));

it("each notice has five seconds, the oldest first", () => {
  draw("first", "second");
  wait(4999);
  expect(cards()).toEqual(["first", "second"]);
  wait(1);
  expect(cards()).toEqual(["second"]);
  wait(4999);
  expect(cards()).toEqual(["second"]);
  wait(1);
  expect(cards()).toEqual([]);
});

it("time stands still while the pointer rests on a notice", () => {
  draw("first");
  wait(3000);
  const card = screen.getByText("first").parentElement!;
  fireEvent.mouseEnter(card);
  wait(60_000);
  expect(cards()).toEqual(["first"]);
  fireEvent.mouseLeave(card);
  wait(1999);
  expect(cards()).toEqual(["first"]);
  wait(1);
  expect(cards()).toEqual([]);
});

it("a notice that comes in the meantime neither lengthens the oldest one's stay nor is lost with it", () => {
  const { store } = draw("first");
  wait(3500);
  act(() => void store.dispatch({ type: "RENAMEACCOUNT_SUCCESS" }));
  wait(1500);
  expect(cards()).toEqual(["Successfully renamed account."]);
});

it("a simple message takes the place of all notices", () => {
  const { store } = draw("first", "second");
  act(() => void store.dispatch(dispatchSingleMessage({ id: "test.only", defaultMessage: "only" })));
  expect(cards()).toEqual(["only"]);
});

it("a new transaction shows what it moved and cost, and leads to its details", () => {
  const message = { txHash: "ab12", type: "sent", txAmount: 150_000_000, txFee: 2540 } as TransactionNotice;
  const { history } = drawPage(<Snackbar />, {
    state: { snackbar: { messages: [{ type: "sent", message, key: "tx" }] } },
  });
  expect(cards()).toEqual(["New Transaction, Sent1.50000 TAVTransaction Fee0.0000254 TAVSee Transaction Detailsab12"]);
  fireEvent.click(screen.getByRole("link", { name: "ab12" }));
  expect([history.location.pathname, cards()]).toEqual(["/transactions/history/ab12", []]);
});
