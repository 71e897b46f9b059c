// @vitest-environment happy-dom
import { act, cleanup, renderHook, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { LNWALLET_STARTUPSTAGE_CONNECT } from "#app/actions/LNActions.ts";
import type { Bridge } from "#app/bridge.ts";
import type { LNPaymentRequest } from "#app/constants/lightning.ts";
import { UNIT_DIVISOR as COIN } from "#app/constants/tavrel.ts";
import { openLightning } from "#test/page/fakeLightning.tsx";
import { heldCalls, StreamSource } from "#test/page/fakeWallet.ts";
import { testInvoice, testRequest } from "#test/page/lightningRecords.ts";
import { useIsPast } from "./hooks/useIsPast.ts";

// Vitest moves this call above the imports, so the components already load with the replaced
// bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
// Runs after failed tests too, so the fake clock of one test can't leak into the next.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * Both lookups throw if nothing matches, so using them also asserts that the element is there.
 */
const field = (label: string) => screen.getByLabelText<HTMLInputElement>(label);
const button = (name: string | RegExp) => screen.getByRole<HTMLButtonElement>("button", { name });

/**
 * Opens the payments tab with a bridge whose decoding stays pending until the test answers it,
 * which lets a test choose the order of the answers. Unless a test overrides it, paying fails as
 * if the user had declined.
 */
const openSending = () => {
  const { call, asked } = heldCalls<[client: string, request: string], LNPaymentRequest>();
  const sendPayment = vi.fn<Bridge["ln"]["sendPayment"]>().mockRejectedValue(new Error("User rejected confirmation"));
  const listPayments = vi.fn<Bridge["ln"]["listPayments"]>().mockResolvedValue([]);
  const page = openLightning("/ln/payments", { answers: { decodePayReq: call, sendPayment, listPayments } });
  // Replaces the content of the field. The click puts the focus there, because the paste goes to
  // the focused element.
  const paste = async (text: string) => {
    await page.user.clear(field("Lightning Payment Request Code"));
    await page.user.click(field("Lightning Payment Request Code"));
    await page.user.paste(text);
  };
  /** Answers the newest request to decode a payment request. */
  const answer = (request: string, changes: Partial<LNPaymentRequest>) =>
    act(async () => asked.findLast(({ args }) => args[1] === request)!.answer(testRequest(changes)));
  // `answer` needs a matching call to have been made already, and takes the newest one, since the
  // same text is decoded once after pasting and again on sending.
  return { ...page, paste, answer, asked, sendPayment, listPayments };
};

// Decoding is asynchronous, so an answer for an earlier text can arrive after the one for the
// current text. Here "first" is answered last and must not replace "second".
it("shows the content of the payment request in the field, whichever answer arrives last", async () => {
  const { paste, answer, asked } = openSending();
  // The spaces and line break around a pasted request are dropped.
  await paste(" first\n");
  expect(field("Lightning Payment Request Code").value).toBe("first");
  await paste("second");
  await answer("second", { description: "bread" });
  await answer("first", { description: "a car" });
  expect(screen.getByText("bread")).toBeTruthy();
  expect(screen.queryByText("a car")).toBeNull();
  await paste("third");
  // While "third" is being decoded, the details of "second" no longer count, so there is nothing
  // to send.
  expect(screen.queryByRole("button", { name: "Send" })).toBeNull();
  await act(async () => asked.at(-1)!.refuse(new Error("checksum failed")));
  expect(screen.getByText("checksum failed")).toBeTruthy();
});

// Guards against an amount being carried over: 5 is typed for "first", then the request is
// replaced before sending.
it("pays the amount that was typed for this payment request, never one for another", async () => {
  const { user, paste, answer, sendPayment } = openSending();
  await paste("first");
  // A request for 0 atoms leaves the amount to the payer, which is why the amount field appears.
  await answer("first", { numAtoms: 0 });
  await user.type(field("Amount"), "5");
  await paste("second");
  await answer("second", { numAtoms: 0 });
  expect(field("Amount").value).toBe("");
  await user.click(button("Send"));
  // the command decodes the payment request again
  await answer("second", { numAtoms: 0 });
  // The last argument is 0, not 5 coins: the amount typed for "first" is gone and none was typed
  // for "second".
  await waitFor(() => expect(sendPayment.mock.calls).toEqual([["node", "second", 0]]));
});

// A refusal must not cost the user their input. The second attempt is sent without typing anything
// again, and has to produce the same call as the first.
it("keeps the payment request and its amount when the user declines", async () => {
  const { user, paste, answer, sendPayment } = openSending();
  await paste("open");
  await answer("open", { numAtoms: 0 });
  await user.type(field("Amount"), "1.5");
  await user.click(button("Send"));
  // The field is emptied as soon as sending starts, and is filled again only once the refusal is
  // known.
  expect(field("Lightning Payment Request Code").value).toBe("");
  await answer("open", { numAtoms: 0 });
  await waitFor(() => expect(field("Lightning Payment Request Code").value).toBe("open"));
  expect(field("Amount").value).toBe("1.5");
  await user.click(button("Send"));
  await answer("open", { numAtoms: 0 });
  // Both attempts carry 1.5 coins, converted to atoms.
  await waitFor(() => expect(sendPayment.mock.calls).toEqual(Array(2).fill(["node", "open", 1.5 * COIN])));
});

// A lost connection doesn't tell whether the payment went through. Offering it again could pay
// twice, so it has to stay outstanding.
it("does not offer a payment again while its outcome is unknown", async () => {
  const { user, store, paste, answer, sendPayment, listPayments } = openSending();
  // With the list of payments failing as well, the outcome can't be looked up there.
  listPayments.mockRejectedValue(new Error("the node has ended"));
  const source = new StreamSource();
  sendPayment.mockResolvedValue(source.stream());
  // The hash is what the outstanding payment is stored under, so the request pasted later is
  // recognized by it.
  const request = { numAtoms: COIN, paymentHash: "aa" };
  await paste("tea");
  await answer("tea", request);
  await user.click(button("Send"));
  await answer("tea", request);
  // The stream fails after the payment was handed over, unlike a refusal, where `sendPayment`
  // itself rejects.
  await act(async () => source.send("error", new Error("the connection was lost")));
  expect(store.getState().ln.outstandingPayments).toHaveProperty("aa");
  expect(store.getState().snackbar.messages).toMatchObject([{ message: { id: "ln.ntf.sendPaymentUnknown" } }]);
  // Unlike after a refusal, the request isn't put back into the field.
  expect(field("Lightning Payment Request Code").value).toBe("");
  await paste("tea");
  await answer("tea", request);
  screen.getByText("This payment is already under way");
  expect(screen.queryByRole("button", { name: "Send" })).toBeNull();
});

it("offers no payment for an expired payment request", async () => {
  const { paste, answer } = openSending();
  await paste("old");
  // Created at 1 and valid for 1, so it ended just after the start of 1970.
  await answer("old", { timestamp: 1, expiry: 1, numAtoms: COIN });
  expect(screen.getByText("Invoice expired")).toBeTruthy();
  expect(screen.queryByRole("button", { name: "Send" })).toBeNull();
});

// An expiry of 2 ** 60 lies beyond what a JavaScript date can hold, and must still give a readable
// text instead of an invalid date.
it("names the expiry of a payment request that is valid longer than any date", async () => {
  const { paste, answer } = openSending();
  await paste("lasting");
  await answer("lasting", { timestamp: 1, expiry: 2 ** 60, numAtoms: COIN });
  // The latest possible date is 8.64e15 ms after 1970, about 273,790 years. Less the decades since
  // then, this leaves a number that starts with 27.
  expect(screen.getByText(/^Expires /).textContent).toMatch(/^Expires in 27\d,\d+ years$/);
});

it("detects an expiry within a second, also after the computer was asleep", () => {
  // Has to come before `Date.now()`, so that the expiry and the hook use the same clock.
  vi.useFakeTimers();
  const expiry = Date.now() + 3_600_000;
  const { result } = renderHook(() => useIsPast(expiry));
  // One second short of the hour, so the expiry isn't reached yet.
  act(() => void vi.advanceTimersByTime(3_599_000));
  expect(result.current).toBe(false);
  // timers stand still meanwhile
  vi.setSystemTime(expiry + 24 * 3_600_000);
  // The clock was moved a day past the expiry without running any timer. One more second of timer
  // time has to be enough for the hook to notice.
  act(() => void vi.advanceTimersByTime(1000));
  expect(result.current).toBe(true);
});

// The capacity to receive is 2 coins. Exactly 2 is allowed, the smallest step above it is not, and
// an empty amount asks for 0, leaving the amount open.
it.each([
  { amount: "", asks: 0 },
  { amount: "2", asks: 2 * COIN },
  { amount: "2.00000001", says: "Cannot request more than total Receive capacity" },
  { amount: "99999999999", says: "Cannot request more than total Receive capacity" },
])("an invoice for '$amount' requests $asks atoms, or shows: $says", async ({ amount, asks, says }) => {
  // Each request is refused, so the form's content afterwards shows what is kept for another
  // attempt.
  const addInvoice = vi.fn(() => Promise.reject(new Error("the node is busy")));
  const channelBalances = { balance: 0, pendingOpenBalance: 0, maxOutboundAmount: 0, maxInboundAmount: 2 * COIN };
  const { user } = openLightning("/ln/invoices", { ln: { channelBalances }, answers: { addInvoice } });
  if (amount) await user.type(field("Requested Amount"), amount);
  await user.type(field("Description"), "tea");
  await user.click(button("Create Invoice"));
  if (says) expect(screen.getByText(says)).toBeTruthy();
  // An amount over the limit is stopped in the form and never reaches the node.
  expect(addInvoice.mock.calls).toEqual(says ? [] : [["node", "tea", asks]]);
  // a failed request can be retried
  expect(field("Description").value).toBe("tea");
});

// The 150 spaces push the end of the description out of the field's sight. The displayed version
// writes a space as an escape and shortens the run with an ellipsis, so "and my car" can't be
// overlooked.
it("shows the whole description of a new invoice where its field can't", async () => {
  const { user } = openLightning("/ln/invoices");
  await user.click(field("Description"));
  await user.paste(`Coffee${" ".repeat(150)}and my car`);
  expect(screen.getByText("Coffee\\u{20}…and my car")).toBeTruthy();
});

it("updates an invoice in its open dialog, and renders only the visible rows of a long list", async () => {
  // The hashes run from "000000" to "000999", so the filter "000123" matches exactly one invoice.
  const invoices = Array.from({ length: 1000 }, (_, index) =>
    testInvoice({ addIndex: index, rHashHex: `${index}`.padStart(6, "0"), value: COIN }),
  );
  const { user, store } = openLightning("/ln/invoices", { ln: { invoices } });
  // The list renders rows by scroll position; 1000 invoices must not become 1000 rows.
  expect(screen.queryAllByText(/Invoice for/).length).toBeLessThan(100);
  await user.type(screen.getByPlaceholderText("Filter by Payment Hash"), "000123");
  await user.click(await screen.findByText("000123"));
  expect(button("Cancel Invoice").disabled).toBe(false);
  // New objects with the same hashes, as an update delivers them. The dialog has to follow the
  // hash, not the object that was clicked.
  const changed = invoices.map((invoice) => ({ ...invoice, status: "settled" as const }));
  act(() => void store.dispatch({ type: "LNWALLET_LATESTINVOICES_UPDATED", invoices: changed }));
  // A settled invoice can't be cancelled any more, which shows that the open dialog got the new
  // status.
  expect(button("Cancel Invoice").disabled).toBe(true);
});

it("starts a first node once every slide was seen, on the displayed account", async () => {
  // The start fails on purpose, so that the form is still there afterwards with its choices.
  const startZerira = vi.fn((_account: number) => Promise.reject(new Error("no room")));
  const { user, store } = openLightning("/ln", { ln: { active: false }, answers: { startZerira } });
  // Sets the visited slides directly in the store, as if they had been seen in the tutorials.
  const see = (...ln: number[]) =>
    act(() => void store.dispatch({ type: "SET_VISITED_TUTORIAL_TABS", visitedTabs: { ln } }));
  // Slide 3 is missing, so five visits out of six don't unlock the button.
  see(0, 1, 2, 4, 5);
  expect(button("I understand and accept the risks").disabled).toBe(true);
  see(5, 4, 3, 2, 1, 0);
  await user.click(button("I understand and accept the risks"));

  await user.click(button("Use Existing Wallet Account"));
  await user.click(screen.getByRole("combobox"));
  await user.click(screen.getByRole("option", { name: /other/ }));
  await user.click(button("Start and Unlock LN Wallet"));
  await user.type(field("Private Passphrase"), "hunter2{Enter}");
  // The first argument is the number of the account labelled "other", not the one selected
  // initially.
  await waitFor(() => expect(startZerira.mock.calls[0]?.[0]).toBe(1));
  // the choices are kept for the next attempt
  expect(screen.getByText("other")).toBeTruthy();
});

it("shows the progress of the start, and offers it again after a failure", () => {
  // `exists` skips the warning and the creation form; `startAttempt` marks a start that is already
  // running.
  const ln = { active: false, exists: true, startAttempt: true, startupStage: LNWALLET_STARTUPSTAGE_CONNECT };
  const { store } = openLightning("/ln", { ln });
  expect(screen.getByText("Connecting to tavlnd")).toBeTruthy();
  expect(button(/Start and Unlock/).disabled).toBe(true);
  // The failure has to end the attempt in the store, otherwise the button would stay disabled.
  act(() => void store.dispatch({ type: "LNWALLET_STARTUP_FAILED", error: "" }));
  expect(button(/Start and Unlock/).disabled).toBe(false);
});
