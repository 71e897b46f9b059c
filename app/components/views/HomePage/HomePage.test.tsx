// @vitest-environment happy-dom
import { cleanup, screen, within } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { sampleTicket, sampleTransaction } from "#test/gallery/sampleHistory.ts";
import { drawPage } from "#test/page/draw.tsx";
import type { testState } from "#test/page/testState.ts";
import { HomePage } from "./index.ts";

// Vitest hoists this above the imports, so the page is loaded with an empty wallet instead of the
// real bridge.
vi.mock("#app/bridge.ts", () => ({ wallet: {} }));

// The queries search the whole document, so a page left from an earlier test would be found too.
afterEach(cleanup);

/**
 * Taken from testState's own parameter, so the overrides follow the type of the state.
 */
type Changes = NonNullable<Parameters<typeof testState>[0]>;

/**
 * The position is the sample's argument: a count of 12 passes 0 to 11.
 */
const transactions = (count: number) => Array.from({ length: count }, (_, at) => sampleTransaction(at));

/**
 * The given grpc values are spread last, so a test can replace the defaults, even with undefined.
 */
const draw = ({ grpc, ...changes }: Changes = {}) =>
  drawPage(<HomePage />, {
    state: { ...changes, grpc: { walletService: "open", getStakeInfoResponse: {} as never, ...grpc } },
  });

/**
 * Limits queries to the section around the heading, since both lists have a link named "See all".
 */
const list = (title: string) => within(screen.getByRole("heading", { name: title }).closest("section")!);
/**
 * The texts come in document order.
 */
const links = (title: string) =>
  list(title)
    .getAllByRole("link")
    .map(({ textContent }) => textContent);

// Without the tickets tab, the second position belongs to the transactions.
it.each([
  { wallet: "An ordinary wallet", changes: {}, tabs: ["Balance", "Tickets", "Transactions"], staking: true },
  { wallet: "A Trezor's", changes: { trezor: { enabled: true } }, tabs: ["Balance", "Transactions"], staking: false },
  { wallet: "A Ledger's", changes: { ledger: { enabled: true } }, tabs: ["Balance", "Transactions"], staking: false },
])("$wallet tabs are $tabs, and the second one opens", async ({ changes, tabs, staking }) => {
  const { user } = draw(changes);
  expect(screen.getAllByRole("tab").map(({ textContent }) => textContent)).toEqual(tabs);
  // The empty list's heading stands for the whole staking section, since no tickets are passed in.
  expect(screen.queryByRole("heading", { name: "No tickets yet" }) !== null).toBe(staking);
  await user.click(screen.getAllByRole("tab")[1]!);
  // The panel is found by the name of its tab, which also checks that the two are linked.
  expect(screen.getByRole("tabpanel", { name: tabs[1] }).textContent).toContain(staking ? "voted tickets" : "Received");
});

it("shows no number of tickets before they are counted", async () => {
  // Removes the stake info that draw sets by default.
  const { user } = draw({ grpc: { getStakeInfoResponse: undefined } });
  await user.click(screen.getByRole("tab", { name: "Tickets" }));
  expect(screen.queryByText(/voted tickets/)).toBeNull();
});

it("lists the last five transactions, which open their details, and links to the whole history", async () => {
  // More transactions than the limit, and one ticket, because an empty staking list has no "See
  // all" link.
  const grpc = { recentRegularTransactions: transactions(12), recentStakeTransactions: [sampleTicket(99, "live")] };
  const { user, history } = draw({ grpc });
  // One "See all" link and five of the twelve transactions.
  expect(links("Recent Transactions")).toHaveLength(1 + 5);
  await user.click(list("Recent Transactions").getByRole("link", { name: /See all/ }));
  expect(history.location.pathname).toBe("/transactions/history");
  // The page is still drawn after the first navigation, as only the location has changed.
  await user.click(list("Staking Activity").getByRole("link", { name: /See all/ }));
  expect(history.location.pathname).toBe("/tickets/mytickets");
});

it("a ticket opens below the overview", async () => {
  const ticket = sampleTicket(1, "live");
  const { user, history } = draw({ grpc: { recentStakeTransactions: [ticket] } });
  await user.click(list("Staking Activity").getByRole("link", { name: /Ticket, Live/ }));
  // The details are addressed by the transaction's hash under the home path.
  expect(history.location.pathname).toBe(`/home/${ticket.txHash}`);
});

it("shows instructions for an empty wallet", () => {
  draw();
  // The arrow stands inside the link and so belongs to its text.
  expect(links("No transactions yet")).toEqual([
    "Generate a TAV Address for receiving funds →",
    "Buy Tavrel from Exchanges →",
  ]);
  expect(links("No tickets yet")).toEqual([
    "What is Staking (Proof-of-Stake)? →",
    "Learn About the Ticket Lifecycle →",
  ]);
});

it("while the history is loading, only the lists show a loading indicator", () => {
  draw({ grpc: { getTransactionsRequestAttempt: true, recentRegularTransactions: transactions(2) } });
  // One from each list. Two transactions are in the state, yet their heading is absent, because
  // the indicator replaces the title as well.
  expect(screen.getAllByRole("progressbar")).toHaveLength(2);
  expect(screen.getAllByRole("tab")).toHaveLength(3);
  expect(screen.queryByRole("heading", { name: "Recent Transactions" })).toBeNull();
});

it("without a connection to the wallet, shows only a way back", () => {
  // The key is present with the value undefined, which overrides the open service.
  draw({ grpc: { walletService: undefined } });
  expect(screen.getByRole("link", { name: "Back to Home" })).toBeTruthy();
  expect(screen.queryByRole("tab")).toBeNull();
});

// Both "abstain" and an empty policy count as open: the third row has one such policy, the fourth
// has two of three. A "yes" or "no" isn't counted.
it.each([
  { policies: [], notice: [] },
  { policies: ["yes", "no"], notice: [] },
  { policies: ["abstain", "yes"], notice: ["1 active tspend"] },
  { policies: ["abstain", "", "no"], notice: ["2 new active tspends"] },
])("with the treasury policies $policies it shows $notice", ({ policies, notice }) => {
  // The position serves as a distinct hash for each policy.
  draw({ grpc: { getTSpendPoliciesResponse: policies.map((policy, at) => ({ hash: String(at), policy })) } });
  const panel = within(screen.getByRole("tabpanel"));
  expect(panel.queryAllByRole("link").map(({ textContent }) => textContent)).toEqual(notice);
});

it("shows no open votes to a hardware wallet, which can't vote", () => {
  // The same kind of policy gives an ordinary wallet its notice, so only the device can be the
  // reason for its absence.
  const grpc = { getTSpendPoliciesResponse: [{ hash: "a", policy: "abstain" }] };
  draw({ grpc, trezor: { enabled: true } });
  expect(screen.queryByText("1 active tspend")).toBeNull();
});
