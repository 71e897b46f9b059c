// @vitest-environment happy-dom
import { act, cleanup, screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { afterEach, expect, it, vi } from "vitest";
import type { WalletBridge } from "#app/bridge.ts";
import { Snackbar } from "#app/components/Snackbar/index.ts";
import type { AccountBalance } from "#app/constants/records.ts";
import { memoryConfig } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";
import { openFakeWallet, testAccount } from "#test/page/fakeWallet.ts";
import type { testState } from "#test/page/testState.ts";
import { AccountsPage } from "./index.ts";

// Vitest hoists this call above the imports, so the page and the test helpers already get the
// in-memory bridge when they load.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
// Unmounts what a test drew, since the tests share one document and the role queries would
// otherwise find rows left by an earlier test.
afterEach(cleanup);

const account = (accountNumber: number, changes: Partial<AccountBalance> = {}) =>
  testAccount(accountNumber, undefined, changes);
const primary = testAccount(0, "default");
/**
 * The total and the votes differ on purpose: the first test expects the header to start with
 * "imported2.00", which is 2e8 atoms of votingAuthority and not the 3e8 of total.
 */
const imported = { ...testAccount(2 ** 31 - 1, "imported"), total: 3e8, votingAuthority: 2e8 };

/**
 * Builds a new spy on each call, so call counts are not shared between tests. The promise rejects
 * only when the spy is called, and its type `never` lets it stand in for a bridge method with any
 * result.
 */
const refused = (text: string) => vi.fn(async (): Promise<never> => Promise.reject(new Error(text)));

/**
 * Draws the page over a fake wallet that holds the given balances, and returns the wallet's page
 * with a user and `unmount`. `answers` is spread last into the bridge, so a test can replace any
 * default answer, including the refusing getAccounts.
 */
const open = (
  balances: AccountBalance[],
  walletLoader: NonNullable<Parameters<typeof testState>[0]>["walletLoader"] = {},
  answers: Partial<WalletBridge> = {},
) => {
  const config = memoryConfig();
  const bridge = {
    // the accounts are already in the store, and a failed request keeps them
    getAccounts: refused("no answer"),
    getWalletCfg: () => config,
    getAccountExtendedKey: async (_: string, number: number) => ({ accExtendedPubKey: `key of ${number}` }),
    ...answers,
  };
  const page = openFakeWallet(bridge, { grpc: { balances }, walletLoader });
  // The Snackbar is drawn beside the page because the tests also look for the notices of failed
  // requests on the screen.
  const { unmount } = drawPage(
    <>
      <AccountsPage />
      <Snackbar />
    </>,
    page,
  );
  return { ...page, user: userEvent.setup(), unmount };
};

/**
 * Finds only collapsed rows, because an open one no longer has `expanded: false`. It throws when
 * no row is collapsed, so it also serves as a check that a row has closed again.
 */
const headers = () => screen.getAllByRole<HTMLButtonElement>("button", { expanded: false });
/**
 * Reads the element that labels the header. Its text joins name and balance without a space, so
 * account 10 with no coins gives "account 100.00".
 */
const nameOf = (header: HTMLElement) => document.getElementById(header.getAttribute("aria-labelledby")!)!.textContent;
/** Expands the first collapsed row. */
const openRow = async () => {
  // After one row is open, index 0 is the next collapsed one, so calling this again moves down the
  // list.
  const header = headers()[0]!;
  await userEvent.click(header);
  // The header's grandparent encloses both the header and the expanded details, so queries on the
  // result can't match another account's buttons.
  return within(header.parentElement!.parentElement!);
};

// The balances are passed out of order to prove the sorting, and 2 comes before 10, which a sort
// by text would reverse.
it("lists every account by its number, and the imported one with its votes", () => {
  open([account(2, { hidden: true }), imported, account(10), primary]);
  expect(headers().map(nameOf)).toEqual([
    expect.stringMatching(/^Primary Account0\.00/),
    expect.stringMatching(/^account 2 \(hidden\)0\.00/),
    expect.stringMatching(/^account 100\.00/),
    expect.stringMatching(/^imported2\.00/),
  ]);
  // the imported account is hidden before the wallet has tickets
  expect(headers().map(({ disabled }) => disabled)).toEqual([false, false, false, true]);
});

// The rows pin down the rules for the buttons: hiding needs an account that is empty and not the
// default one, showing works even with coins, and the account used for the exchange can't be
// renamed.
it.each([
  { of: "the default account", record: primary, offered: ["Rename Account", "Reveal Pubkey"] },
  { of: "an empty account", record: account(1), offered: ["Rename Account", "Reveal Pubkey", "Hide"] },
  { of: "an account with coins", record: account(1, { total: 1 }), offered: ["Rename Account", "Reveal Pubkey"] },
  {
    of: "a hidden account with coins",
    record: account(1, { total: 1, hidden: true }),
    offered: ["Rename Account", "Reveal Pubkey", "Show"],
  },
  {
    of: "the exchange's account",
    record: account(1, { accountName: "dex", total: 1 }),
    offered: ["Reveal Pubkey"],
  },
])("the row of $of has the buttons $offered", async ({ record, offered }) => {
  open([record], { dexAccount: "dex" });
  // The first button in the row is its own header, which is not among the offered actions.
  const buttons = (await openRow()).getAllByRole("button").slice(1);
  expect(buttons.map((button) => button.getAttribute("aria-label"))).toEqual(offered);
});

it("hides an account and shows it again", async () => {
  const { user, store } = open([account(1)]);
  const row = await openRow();
  await user.click(row.getByRole("button", { name: "Hide" }));
  expect(row.getByText("(hidden)")).toBeTruthy();
  // The label alone could come from local state, so the store is checked too.
  expect(store.getState().grpc.balances[0]!.hidden).toBe(true);
  await user.click(row.getByRole("button", { name: "Show" }));
  expect(row.queryByText("(hidden)")).toBeNull();
  expect(store.getState().grpc.balances[0]!.hidden).toBe(false);
});

it("shows a key only in the row of its account", async () => {
  const { user } = open([account(1), account(2)]);
  // The two calls run one after the other: the first opens account 1, and the second then finds
  // account 2 as the first collapsed row.
  const [first, second] = [await openRow(), await openRow()];
  await user.click(first.getByRole("button", { name: "Reveal Pubkey" }));
  expect(await first.findByText("key of 1")).toBeTruthy();
  await user.click(second.getByRole("button", { name: "Reveal Pubkey" }));
  expect(await second.findByText("key of 2")).toBeTruthy();
  // Revealing the second key has put the placeholder back in the first row, so one key at most is
  // visible.
  expect(first.getByText("Hidden")).toBeTruthy();
  expect(first.queryByText(/key of/)).toBeNull();
});

it("renames an account, but not to an empty name, and keeps the typed name after an error", async () => {
  const renameAccount = vi.fn(async () => ({}));
  const { user, store } = open([account(1)], {}, { renameAccount });
  const row = await openRow();
  await user.click(row.getByRole("button", { name: "Rename Account" }));
  await user.click(row.getByRole("button", { name: "Rename" }));
  expect(row.getByText("This field is required")).toBeTruthy();
  expect(renameAccount).not.toHaveBeenCalled();

  await user.type(row.getByLabelText("New Account Name:"), "Savings");
  await user.click(row.getByRole("button", { name: "Cancel" }));
  // Cancelling returns the focus to the button that opened the form, which lets the next Enter
  // open it again without a click.
  expect(document.activeElement).toBe(row.getByRole("button", { name: "Rename Account" }));
  await user.keyboard("{Enter}");
  expect(row.getByLabelText<HTMLInputElement>("New Account Name:").value).toBe("Savings");
  // This Enter submits the form, so reopening it must have moved the focus away from the "Rename
  // Account" button.
  await user.keyboard("{Enter}");
  expect(renameAccount.mock.calls).toEqual([["wallet", 1, "Savings"]]);

  // the rows are collapsed afterwards, after success and failure
  expect(screen.getByRole("progressbar")).toBeTruthy();
  // The failure is dispatched by hand, because the mocked request itself succeeds. `act` applies
  // the resulting render before the next lines look at the screen.
  act(() => void store.dispatch({ type: "RENAMEACCOUNT_FAILED", error: "name is taken" }));
  expect(headers()).toHaveLength(1);
  expect(screen.getByText("name is taken")).toBeTruthy();
});

it("when a new account is refused, the list is unchanged and the reason is shown", async () => {
  const getNextAccount = refused("name is taken");
  const { user } = open([primary], {}, { getNextAccount });
  await user.click(screen.getByRole("button", { name: "Add New" }));
  await user.type(screen.getByLabelText("Private Passphrase"), "hunter2");
  // The passphrase is filled in first because Enter in the name field submits the dialog.
  await user.type(screen.getByLabelText("New Account Name"), "default{Enter}");
  expect(getNextAccount.mock.calls).toEqual([["wallet", "hunter2", "default"]]);
  await waitFor(() => expect(headers()).toHaveLength(1));
  expect(screen.getByText(/name is taken/)).toBeTruthy();
});

// The button still reacts to a click, but with a notice in place of the dialog.
it("a watching-only wallet can't create accounts", async () => {
  const { user } = open([primary], { isWatchingOnly: true });
  await user.click(screen.getByRole("button", { name: "Add New" }));
  expect(screen.queryByRole("dialog")).toBeNull();
  expect(screen.getByText("This functionality is disabled for watch-only Wallets")).toBeTruthy();
});

it("reloads the accounts each time the page opens", () => {
  // One spy serves both openings. Each mount should ask once even though the request fails, which
  // gives two calls.
  const getAccounts = refused("no answer");
  open([primary], {}, { getAccounts }).unmount();
  open([primary], {}, { getAccounts });
  expect(getAccounts).toHaveBeenCalledTimes(2);
});
