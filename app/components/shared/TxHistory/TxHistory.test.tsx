// @vitest-environment happy-dom
import { cleanup, render, screen, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import type { ComponentProps } from "react";
import { IntlProvider } from "react-intl";
import { afterEach, expect, it, vi } from "vitest";
import { dateToLocal } from "#app/helpers/dateFormat.ts";
import { StoreProvider } from "#app/store/react.ts";
import { sampleTicket, sampleTransaction } from "#test/gallery/sampleHistory.ts";
import { sampleStore } from "#test/gallery/sampleWallet.ts";
import TxHistory from "./index.ts";

// Vitest hoists this call above the imports, so the modules under test receive an empty wallet
// instead of the real bridge.
vi.mock("#app/bridge.ts", () => ({ wallet: {} }));
// Unmounts what a test drew, so that `rows` finds only the rows of the current test.
afterEach(cleanup);

/**
 * A test that inspects the state afterwards passes its own store; the others get a new sample
 * store for each call.
 */
const draw = (props: Omit<ComponentProps<typeof TxHistory>, "tsDate">, store = sampleStore()) =>
  render(
    <StoreProvider store={store}>
      <IntlProvider locale="en">
        <TxHistory {...props} tsDate={dateToLocal} />
      </IntlProvider>
    </StoreProvider>,
  );
/**
 * `Row` gives its button the role of a link. The query returns an empty array when there are none.
 */
const rows = () => screen.queryAllByRole("link");

/**
 * With its 35 characters it exceeds the limit of 20, so the row keeps the first 10 and the last
 * 10: "DsTxPUVFxX...tqqMaKcvpY".
 */
const address = "DsTxPUVFxXeNgu5fzozr4mTR4tqqMaKcvpY";
/**
 * If the change output were not left out, the shortened text would end in "the change" and the
 * expected address would not match.
 */
const outputs = [
  { address, value: 1, isChange: false },
  { address: "the change", value: 1, isChange: true },
];
/**
 * An amount of 100,000,000 is displayed as 1.00000 TAV, and the amount of 1 in `ticketFee` as
 * 0.00000001 TAV.
 */
const sent = { txDirection: "sent", txAmount: 100_000_000, txAccountName: "savings", outputs } as const;
const received = { txDirection: "received", txAmount: 100_000_000, txAccountName: "savings" } as const;
const ticketFee = {
  txDirection: "ticketfee",
  txAmount: 1,
  txAccountNameDebited: "a",
  txAccountNameCredited: "b",
} as const;

// The transaction that is both mixed and a self transfer checks the precedence in `kindOf`; the
// coinbase one checks the fallback name of the icon.
it.each([
  { tx: sent, icon: "Sent", text: "-1.00000 TAVFrom savingsto DsTxPUVFxX...tqqMaKcvpY" },
  { tx: { ...sent, mixedTx: true }, icon: "Mix", text: "-1.00000 TAVFrom savings" },
  { tx: { ...sent, mixedTx: true, selfTx: true }, icon: "Self transfer", text: "-1.00000 TAVFrom savings" },
  { tx: received, icon: "Received", text: "1.00000 TAVto savings" },
  { tx: { ...received, txType: "coinbase" }, icon: "Transaction", text: "1.00000 TAVto savings" },
  { tx: ticketFee, icon: "Ticket fee", text: "-0.00000001 TAVFrom ato b" },
] as const)("a transaction is told as $icon: $text", ({ tx, icon, text }) => {
  draw({ transactions: [sampleTransaction(1, tx)] });
  expect(screen.getByRole("img").getAttribute("aria-label")).toBe(icon);
  // The dots are escaped to match literally. The gap before 2026 leaves room for the rest of the
  // address and the month and day.
  expect(rows()[0]!.textContent).toMatch(new RegExp(`^${text.replaceAll(".", "\\.")}.*2026`));
});

const price = "214.50000 TAV";

// The first case guards the fee status 0, which must not count as missing. The next two differ in
// their inputs: without a status, two inputs read "Old VSP".
it.each([
  { ticket: sampleTicket(1, "live", { feeStatus: 0 }), text: `Live2026${price}Processing` },
  { ticket: sampleTicket(1, "live"), text: `Live2026${price}Solo` },
  {
    ticket: sampleTicket(1, "immature", { txInputs: [1, 2].map((index) => ({ index, accountName: "", amount: 1 })) }),
    text: `Immature2026${price}Old VSP`,
  },
  { ticket: sampleTicket(1, "voted"), text: `Voted2026${price}1.12TAV28 daysdefault` },
  { ticket: sampleTicket(1, "revoked"), text: `Revoked2026${price}0.00TAVdefault` },
  { ticket: sampleTicket(1, "missed"), text: `Missed${price}0.00TAVdefault` },
  { ticket: sampleTicket(1, "unknown"), text: `${price}0.00TAVdefault` },
  { ticket: sampleTicket(1, "voted", { txType: "vote" }), text: `Vote2026${price}1.12TAV28 daysdefault` },
  { ticket: sampleTicket(1, "unmined", { isPending: true }), text: `Unmined${price}Solo` },
])("shows a ticket as $text", ({ ticket, text }) => {
  draw({ transactions: [ticket] });
  // The formatted date is reduced to its year, so the expected texts depend on neither the day nor
  // the time zone.
  expect(rows()[0]!.textContent?.replace(/[A-Z][a-z]{2} \d+, 2026, \d\d:\d\d/, "2026")).toBe(text);
});

it("shows in the overview that a transaction is a ticket, or pending", () => {
  draw({ transactions: [sampleTicket(1, "live"), sampleTransaction(2, { isPending: true })], overview: true });
  expect(within(rows()[0]!).getByText(/^Ticket,/).textContent).toBe("Ticket, Live");
  // Compares both facts at once: the label is there, and the time is not.
  expect([within(rows()[1]!).queryByText("Pending"), rows()[1]!.textContent]).toEqual([
    expect.anything(),
    expect.not.stringContaining("2026"),
  ]);
});

it("counts an empty entry towards the limit", () => {
  const [first, third, fourth] = [1, 3, 4].map((at) => sampleTransaction(at));
  // The limit takes the first three entries, one of them empty, so two rows remain and the fourth
  // transaction is not drawn.
  draw({ transactions: [first, undefined, third, fourth], limit: 3 });
  expect(rows()).toHaveLength(2);
});

it("opens a transaction below the current route, and marks it", async () => {
  const store = sampleStore();
  // No `path` is passed to the list, so this route becomes the parent of the opened one.
  store.dispatch({ type: "NAVIGATE", path: "/transactions/history" });
  const transactions = [1, 2].map((at) => sampleTransaction(at));
  draw({ transactions }, store);
  await userEvent.click(rows()[1]!);
  expect(store.getState().router.location.pathname).toBe(`/transactions/history/${transactions[1]!.txHash}`);
  // The mark is on the element around the button, and only in the full layout.
  expect(rows().map((row) => /active/.test(row.parentElement!.className))).toEqual([false, true]);
});
