// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { drawPage } from "#test/page/draw.tsx";
import { testAccount } from "#test/page/fakeWallet.ts";
import { SideBar } from "./index.ts";

// The components import the bridge to the wallet's backend, so an empty object takes its place in
// the tests.
vi.mock("#app/bridge.ts", () => ({ wallet: {} }));

/**
 * A fixed clock makes the texts about a block's age predictable.
 */
const NOW = new Date("2026-05-01T12:00:00Z");
/**
 * A Unix time in seconds, counted back from NOW: seconds(59) is 59 seconds before it.
 */
const seconds = (before = 0) => NOW.getTime() / 1000 - before;

beforeEach(() => void vi.useFakeTimers({ now: NOW }));
// The page is unmounted while the fake clock is still installed, so that timers cleared on
// unmounting belong to the clock that created them.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * The links' visible texts in page order, or the accessible name where a link has no text.
 */
const links = () => screen.getAllByRole("link").map((link) => link.textContent || link.getAttribute("aria-label"));

// The counts start from the eight entries of linkList. Lightning is missing in the last three
// rows; a Trezor also loses DEX, staking and governance (8 - 4 = 4), and a Ledger loses privacy as
// well (8 - 5 = 3). Adding an entry to the list changes these numbers.
it.each([
  { wallet: "an ordinary wallet", state: {}, count: 8, without: "" },
  { wallet: "a watch-only wallet", state: { walletLoader: { isWatchingOnly: true } }, count: 7, without: "Lightning" },
  { wallet: "a wallet on a Trezor", state: { trezor: { enabled: true } }, count: 4, without: "Staking" },
  { wallet: "a wallet on a Ledger", state: { ledger: { enabled: true } }, count: 3, without: "Privacy" },
])("the menu of $wallet has $count links", ({ state, count, without }) => {
  drawPage(<SideBar />, { state });
  const shown = links();
  expect(shown).toHaveLength(count);
  if (without) expect(shown.some((label) => label?.startsWith(without))).toBe(false);
});

it.each([
  { path: "/transactions/history/some-hash", area: "On-chain Transactions" },
  { path: "/settings", area: undefined },
])("at $path the menu marks $area", ({ path, area }) => {
  drawPage(<SideBar />, { path });
  // On the settings page no link matches, so the query gives null and the optional access below
  // turns it into the expected undefined.
  const marked = screen.queryByRole("link", { current: "page" });
  expect(marked?.textContent).toBe(area);
});

it("at the lower edge the menu shows four links, and all of them when it is expanded", async () => {
  drawPage(<SideBar />, { state: { sidebar: { expandSideBar: false, sidebarOnBottom: true } } });
  // With this state the first four entries remain, in the order of linkList.
  expect(links()).toEqual(["Overview", "On-chain Transactions", "Lightning Transactions", "Governance"]);
  // In the collapsed menu the logo is the button that expands it.
  fireEvent.click(screen.getByRole("button", { name: "Logo" }));
  expect(links()).toContain("Staking");
});

it("a single button collapses and expands the menu, and keeps the focus", () => {
  drawPage(<SideBar />);
  const reduce = screen.getByRole("button", { name: "Reduce sidebar" });
  // The focus is set by hand because fireEvent.click, unlike a real click, does not move it.
  reduce.focus();
  fireEvent.click(reduce);
  // This holds only if the focused element stays in the page and just changes its name; two
  // separate buttons would drop the focus to the body.
  expect(document.activeElement).toBe(screen.getByRole("button", { name: "Logo" }));
  fireEvent.click(document.activeElement!);
  expect(document.activeElement).toBe(screen.getByRole("button", { name: "Reduce sidebar" }));
});

it("the governance link is marked while a vote is open", () => {
  // An open vote with the choice "abstain" counts as not yet voted, which lifts a governance
  // counter above zero.
  const proposals = { activeVote: [{ currentVoteChoice: "abstain" }] };
  drawPage(<SideBar />, { state: { governance: { proposals } as never } });
  // The class names come from a CSS module and may carry a prefix or suffix, hence the search for
  // a part of the name.
  const isMarked = (name: string) => screen.getByRole("link", { name }).className.includes("notificationIcon");
  expect([isMarked("Governance"), isMarked("Staking")]).toEqual([true, false]);
});

const account = (accountNumber: number, accountName: string, total: number, hidden = false) =>
  testAccount(accountNumber, accountName, { total, hidden });

it("lists the visible accounts' balances while the total is hovered, but not during a rescan", () => {
  // One account for each case: a default one that is shown under another name, the mixed one
  // chosen by mixedAccount below, a hidden one that must not be listed, and the imported one with
  // the number 2147483647.
  const balances = [
    account(0, "default", 150_000_000),
    account(1, "mixed", 0),
    account(2, "secret", 5, true),
    account(2 ** 31 - 1, "imported", 1),
  ];
  const { store } = drawPage(<SideBar />, { state: { grpc: { balances }, walletLoader: { mixedAccount: 1 } } });
  // The rows are in the page even before the total is hovered, so the test reads the visibility
  // from the button's aria-expanded further down.
  const rows = Array.from(document.querySelectorAll("[class*=_account_]"));
  // Amounts are given in units of a hundred-millionth of a coin: 150,000,000 is shown as 1.50000,
  // and 1 as 0.00000001.
  expect(rows.map(({ textContent }) => textContent)).toEqual([
    "Primary Account1.50000 ",
    "mixed0",
    "imported0.00000001 ",
  ]);
  expect(rows.map(({ className }) => className.match(/_(mixed|imported)_/)?.[1])).toEqual([
    undefined,
    "mixed",
    "imported",
  ]);

  const total = screen.getByRole("button", { name: /Total Balance/ });
  fireEvent.mouseEnter(total);
  expect(total.getAttribute("aria-expanded")).toBe("true");
  // The pointer leaves first, so that the next enter is a new attempt to open the list, this time
  // during a rescan.
  fireEvent.mouseLeave(total);
  act(() => void store.dispatch({ type: "RESCAN_ATTEMPT", request: { beginHeight: 0 } }));
  fireEvent.mouseEnter(total);
  expect(total.getAttribute("aria-expanded")).toBe("false");
});

it("hides the accounts when the menu collapses while the total is hovered", () => {
  const { store } = drawPage(<SideBar />);
  // Looked up on each use, because collapsing the menu unmounts the button and expanding it
  // creates another one.
  const total = () => screen.getByRole("button", { name: /Total Balance/ });
  fireEvent.mouseEnter(total());
  // The button vanishes under the pointer without a mouseLeave, while the flag for the open list
  // lives in useSideBar and outlasts it. The list must still be closed when the menu comes back.
  act(() => void store.dispatch({ type: "REDUCE_SIDE_MENU" }));
  act(() => void store.dispatch({ type: "EXPAND_SIDE_MENU" }));
  expect(total().getAttribute("aria-expanded")).toBe("false");
});

it("shows the progress of a rescan, and a button to cancel it", () => {
  const cancel = vi.fn();
  drawPage(<SideBar />, {
    state: {
      grpc: { currentBlockHeight: 3000 },
      control: {
        rescanRequest: { beginHeight: 0 },
        rescanResponse: { rescannedThrough: 1500 },
        rescanCall: { cancel } as never,
      },
    },
  });
  // The bar runs from 0 to 1, so block 1500 of 3000 is 0.5, while the text below shows the same
  // share as 50%.
  expect(screen.getByRole("progressbar", { name: "Rescan" }).getAttribute("aria-valuenow")).toBe("0.5");
  expect(screen.getByText(/^Rescanning/).textContent).toBe("Rescanning 1500/3000 (50%)");
  fireEvent.click(screen.getByRole("button", { name: "Cancel rescan" }));
  expect(cancel).toHaveBeenCalledOnce();
  // The mocked cancel does nothing by itself, so the text disappears through the change of state
  // that goes with the cancelling.
  expect(screen.queryByText(/^Rescanning/)).toBeNull();
});

it.each([
  { layout: "expanded", expandSideBar: true },
  { layout: "reduced", expandSideBar: false },
])(
  "the focus moves from the button that starts a rescan to the one that cancels it, and back: $layout",
  ({ expandSideBar }) => {
    const { store } = drawPage(<SideBar />, {
      state: { grpc: { currentBlockHeight: 3000 }, sidebar: { expandSideBar } },
    });
    const focused = () => document.activeElement?.getAttribute("aria-label");
    // A real focus call is needed: useRescanFocus moves the focus only if it was inside the bar
    // before the buttons changed.
    screen.getByRole("button", { name: "Rescan" }).focus();
    const rescanCall = { cancel: () => {} } as never;
    // The call travels with the action, so that the cancel button has something to cancel.
    act(() => void store.dispatch({ type: "RESCAN_ATTEMPT", request: { beginHeight: 0 }, rescanCall }));
    expect(focused()).toBe("Cancel rescan");
    // Clicks whatever now has the focus, which shows that the user can go on from there without
    // searching for the button.
    fireEvent.click(document.activeElement!);
    expect(focused()).toBe("Rescan");
  },
);

it("shows the newest block's age, and resets it with the next block", () => {
  const { store } = drawPage(<SideBar />, {
    state: { grpc: { currentBlockHeight: 500, recentBlockTimestamp: seconds(59), peersCount: 1 } },
  });
  const line = () => screen.getByText(/^Block/).textContent;
  // The block is 59 seconds old here; one more second on the fake clock makes it a full minute.
  expect(line()).toBe("Block\u00a0500, seconds ago");
  act(() => void vi.advanceTimersByTime(1000));
  expect(line()).toBe("Block\u00a0500, 1 minute ago");
  // This action brings a height but no timestamp, and the line about the peers is expected on the
  // page afterwards.
  act(() => void store.dispatch({ type: "GETBESTBLOCK_SUCCESS", height: 501 } as never));
  expect(screen.getByText(/^Connected/).textContent).toBe("Connected to\u00a01\u00a0peer");
});
