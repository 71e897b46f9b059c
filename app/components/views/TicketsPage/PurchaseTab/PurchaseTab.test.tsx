// @vitest-environment happy-dom
import { act, cleanup, screen, within } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import type { WalletBridge } from "#app/bridge.ts";
import { AUTOBUYER_SETTINGS, REMEMBERED_VSP_HOST } from "#app/constants/config.ts";
import { ATOMS, EXTERNALREQUEST_STAKEPOOL_LISTING, TAV } from "#app/constants/quelmont.ts";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import type { AvailableVSP } from "#app/reducers/vsp.ts";
import { eventually } from "#test/eventually.ts";
import { memoryConfig } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";
import { lockedAccounts, openFakeWallet, testAccount, testTransaction } from "#test/page/fakeWallet.ts";
import { testState } from "#test/page/testState.ts";
import { PurchaseTab } from "./index.ts";

// Vitest hoists this call above the imports, so the page's modules already get the test bridge
// when they load.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

// Unmounts what a test drew; otherwise the document-wide queries of the next test would also find
// the old page.
afterEach(cleanup);

/**
 * In atoms, like all amounts in the state: 10 TAV are 1,000,000,000 atoms.
 */
const PRICE = 10 * UNIT_DIVISOR;

/**
 * The host doubles as label and value, so tests can refer to a VSP by its host alone. Only the fee
 * and the outdated flag vary.
 */
const listed = (host: string, feepercentage: number, outdated = false): AvailableVSP => ({
  host,
  label: host,
  value: host,
  outdated,
  vspData: { network: "testnet", ballotdversion: "1.3.0", feepercentage, closed: false },
});

type State = Parameters<typeof testState>[0];
/**
 * Settings are loosened to a plain object so that a test names just those it changes; answers
 * replace single functions of the bridge.
 */
type Options = Omit<NonNullable<State>, "settings"> & { settings?: object; answers?: Partial<WalletBridge> };

/** Opens a wallet with 30 TAV and a ticket price of 10. */
const draw = ({ answers, settings, vsp, grpc, ...state }: Options = {}) => {
  // The first account can pay for exactly three tickets, 3 × 10 TAV, so the fourth is the first
  // one too many.
  const accounts = [{ ...testAccount(0, "default"), spendable: 3 * PRICE }, testAccount(1, "savings")];
  const config = memoryConfig();
  // A spy, so that tests can check the arguments of a purchase. Its single entry in ticketsList is
  // why the watching-only test finds "Unsigned Ticket 1".
  const purchaseTickets = vi.fn<WalletBridge["purchaseTickets"]>(async () => ({
    ticketHashes: ["a"],
    ticketHashesList: [],
    ticketsList: ["q80="],
    splitTx: "EjQ=",
  }));
  const { currentSettings } = testState().settings;
  // Starts from the complete defaults; a test's own settings are spread last and win.
  const current = {
    ...currentSettings,
    network: "testnet" as const,
    allowedExternalRequests: [EXTERNALREQUEST_STAKEPOOL_LISTING],
    ...settings,
  };
  // The first argument answers bridge calls, the second is the initial state. In both, a test's
  // values come after the defaults. An explicit undefined also overrides, which is how a test
  // takes the ticket price away.
  const wallet = openFakeWallet(
    {
      ...lockedAccounts(accounts).answers,
      getWalletCfg: () => config,
      allowVSPHost: async () => {},
      // The key is built from the requested origin, so a test can tell a freshly loaded key from
      // one that was already in the state.
      getVSPInfo: async (origin) => ({ status: 200, data: { pubkey: `key of ${origin}`, feepercentage: 1 } }) as never,
      getVSPTrackedTickets: async () => [],
      getServiceEndpoints: () => ({}) as never,
      // The purchase test waits for this transaction to appear in the store.
      getTransactions: async () => ({ mined: [], unmined: [testTransaction("ticket")] }),
      getTickets: async () => [],
      purchaseTickets,
      ...answers,
    },
    {
      ...state,
      settings: { currentSettings: current, tempSettings: current },
      grpc: { balances: accounts, getTicketPriceResponse: { ticketPrice: PRICE, height: 1 }, ...grpc },
      vsp: { availableVSPs: [listed("good.org", 1), listed("dear.org", 5), listed("old.org", 1, true)], ...vsp },
    },
  );
  return { ...drawPage(<PurchaseTab />, wallet), config, purchaseTickets };
};

/**
 * A function, so that each call looks up the button as it is on the page at that moment.
 */
const purchase = () => screen.getByRole<HTMLButtonElement>("button", { name: "Purchase" });
const amount = () => screen.getByRole<HTMLInputElement>("textbox", { name: "Amount" });

it("limits the number of tickets to the account's balance, with buttons, keys and typing", async () => {
  const { user } = draw({ vsp: { selectedVSP: { host: "good.org", pubkey: "key" } } });
  // The typed text, whether the purchase is blocked, and whether the lack of funds is reported.
  const shown = () => [amount().value, purchase().disabled, screen.queryByText("Not enough funds") !== null];
  const press = (name: string) => user.click(screen.getByRole("button", { name }));
  // The count starts at 1, and "less" does not go below it.
  await press("less");
  expect(shown()).toEqual(["1", false, false]);
  // From 1 to 3 tickets: 3 × 10 uses up the 30 TAV exactly, which is still allowed and leaves 0.
  await user.type(amount(), "{ArrowUp}{ArrowUp}");
  expect(shown()).toEqual(["3", false, false]);
  expect(screen.getByText(/Remaining/).textContent).toBe("Total: 30.00000 TAV Remaining: 0.00000 TAV");
  // A fourth ticket would need 40 TAV. The number is still accepted, but it is reported and blocks
  // the purchase.
  await press("more");
  expect(shown()).toEqual(["4", true, true]);
  // An empty field counts as 0 tickets: nothing to pay, so no error about funds, but nothing to
  // buy either.
  await user.clear(amount());
  expect(shown()).toEqual(["", true, false]);
  // A typed 0 is dropped, so the field stays empty.
  await user.type(amount(), "0");
  expect(shown()).toEqual(["", true, false]);
  // From an empty field, even "less" leads to 1.
  await press("less");
  expect(shown()).toEqual(["1", false, false]);
});

it("counts new tickets as unspent, and shows no number before they are counted", () => {
  const settings = { spvMode: true };
  draw({ settings });
  // Without a response from the wallet the row is missing altogether, rather than showing 0.
  expect(screen.queryByText("Unspent Tickets")).toBeNull();
  cleanup();
  const counts = { ownMempoolTix: 1, immature: 2, unspent: 4 };
  draw({ settings, grpc: { getStakeInfoResponse: counts as never } });
  // 1 in the mempool + 2 immature + 4 unspent = 7.
  expect(screen.getByText("Unspent Tickets").nextSibling?.textContent).toBe("7");
});

it("buys nothing until the ticket price is known", () => {
  const { store } = draw({
    grpc: { getTicketPriceResponse: undefined },
    vsp: { selectedVSP: { host: "good.org", pubkey: "key" } },
  });
  // Account, VSP and key are all present, so only the price holds the button back.
  expect(purchase().disabled).toBe(true);
  const getTicketPriceResponse = { ticketPrice: PRICE, height: 1 };
  // Wrapped in act so that React has redrawn the page before the next line checks it.
  act(() => void store.dispatch({ type: "GETTICKETPRICE_SUCCESS", getTicketPriceResponse }));
  expect(purchase().disabled).toBe(false);
});

// A fee of 0 is a known fee and must not be taken for a missing one.
it.each([
  { feepercentage: 0, shown: "VSP Fee: 0 %" },
  { feepercentage: undefined, shown: "Fee: unknown" },
])("for a VSP that reports the fee $feepercentage, it shows: $shown", async ({ feepercentage, shown }) => {
  const getVSPInfo = async () => ({ status: 200, data: { pubkey: "key", feepercentage } });
  // This host is not among the listed VSPs, so its fee can come only from getVSPInfo.
  draw({ vsp: { selectedVSP: { host: "typed.org" } }, answers: { getVSPInfo } });
  await eventually(() => expect(document.body.textContent).toContain(shown));
});

it("buys with a remembered VSP once its key is loaded, and from another account after the chosen one was renamed", async () => {
  const { user, store, config, purchaseTickets } = draw({
    vsp: { rememberedVspHost: { host: "dear.org", pubkey: "an old key" }, selectedAccountForTicketPurchase: "gone" },
  });
  // The remembered key is not enough: the button waits for the answer of getVSPInfo, and the
  // purchase below carries the loaded key.
  expect(purchase().disabled).toBe(true);
  await eventually(() => expect(purchase().disabled).toBe(false));
  // the VSP can't be changed while it is remembered
  expect(screen.queryByRole("combobox", { name: "VSP" })).toBeNull();
  // Unticking the box stores null and brings the VSP selection back.
  await user.click(screen.getByRole("checkbox", { name: "Always use this VSP" }));
  // Serves as a check, since getByRole throws if there is no such element.
  screen.getByRole("combobox", { name: "VSP" });
  expect(config.values[REMEMBERED_VSP_HOST]).toBeNull();
  await user.click(purchase());
  await user.type(screen.getByLabelText("Private Passphrase"), "right{Enter}");
  await eventually(() => expect(purchaseTickets).toHaveBeenCalled());
  // The account is number 0, because "gone" names no account of this wallet.
  const [, account, count, isSigned, vsp] = purchaseTickets.mock.calls[0]!;
  expect([account.value, count, isSigned, vsp]).toEqual([
    0,
    1,
    true,
    { host: "dear.org", pubkey: "key of https://dear.org" },
  ]);
  // before the daemon's notification
  await eventually(() => expect(store.getState().grpc.unminedTransactions).toMatchObject([{ txHash: "ticket" }]));
});

it("still shows the fee of a typed VSP after another tab was open", async () => {
  const { user, rerender } = draw();
  await user.type(screen.getByRole("combobox", { name: "VSP" }), "typed.org{Enter}");
  await screen.findByText("1 %");
  // Unmounts the tab, as switching to another one would, so the state held in its components is
  // lost.
  rerender(null);
  expect(screen.queryByText("1 %")).toBeNull();
  rerender(<PurchaseTab />);
  // Looked up without waiting, so the fee has to be there at the first drawing. The host is not
  // listed, which leaves the form's reportedFee as the source.
  screen.getByText("1 %");
});

it("forgets a remembered VSP that is outdated", async () => {
  const { config } = draw({ vsp: { rememberedVspHost: { host: "old.org", pubkey: "key" } } });
  // Forgetting writes null under the key instead of removing it. With no VSP left, the checkbox
  // disappears and the purchase is blocked.
  await eventually(() => expect(config.values).toEqual({ [REMEMBERED_VSP_HOST]: null }));
  expect(screen.queryByRole("checkbox")).toBeNull();
  expect(purchase().disabled).toBe(true);
});

it("shows the unsigned tickets of a watching-only wallet, without asking for a passphrase", async () => {
  const { user } = draw({
    walletLoader: { isWatchingOnly: true },
    vsp: { selectedVSP: { host: "good.org", pubkey: "key" } },
  });
  // One click is enough here; other wallets open a passphrase dialog first.
  await user.click(purchase());
  await screen.findByText("Unsigned Ticket 1");
  screen.getByText("abcd");
  screen.getByText("1234");
});

// Just one height closes the form, the one with two blocks left in the ticket interval. Its
// neighbours on both sides prove that the limit is exact.
it.each([
  { height: 141, isOpen: true },
  { height: 142, isOpen: false },
  { height: 143, isOpen: true },
])("in SPV mode, tickets can be bought at height $height: $isOpen", ({ height, isOpen }) => {
  draw({ settings: { spvMode: true }, grpc: { currentBlockHeight: height } });
  expect(screen.queryByRole("button", { name: "Purchase" }) !== null).toBe(isOpen);
  expect(screen.queryByText(/not available right now/) === null).toBe(isOpen);
});

it("the auto-buyer asks for missing settings before it starts, and cancelled edits are discarded", async () => {
  const { user, config } = draw();
  await user.click(screen.getByRole("switch", { name: "Turn on auto buyer" }));
  // Searches only inside the dialog, because the form behind it has comboboxes of its own.
  const dialog = within(await screen.findByRole("dialog"));
  // Errors appear only after the first attempt to save.
  expect(dialog.queryByRole("alert")).toBeNull();
  const save = () => user.click(dialog.getByRole("button", { name: "Save" }));
  await save();
  await dialog.findByText("Fill all fields.");
  // A balance of 0 counts as filled in: the next attempt to save complains about the fee, not
  // about empty fields.
  await user.type(dialog.getByLabelText("Balance to Maintain"), "0");
  // Below the 1 % of good.org, the cheapest listed VSP that is not outdated.
  await user.type(dialog.getByLabelText("Maximum Fee"), "0.5");
  await user.click(dialog.getByRole("combobox", { name: "From" }));
  await user.click(await screen.findByRole("option", { name: /default/ }));
  await save();
  await dialog.findByText("No VSPs available for that fee rate. (Minimum is currently 1%)");
  await user.click(dialog.getByRole("button", { name: "Cancel" }));
  // Neither the failed attempts nor the cancelled dialog stored anything.
  expect(config.values).toEqual({});

  await user.click(screen.getByRole("button", { name: "Ticket Autobuyer Settings" }));
  expect(screen.getByLabelText<HTMLInputElement>("Maximum Fee").value).toBe("");
});

it("the auto-buyer asks for another account once the wallet has a mixer", async () => {
  // The settings are complete, but "default" is not the mixed account, which is number 1,
  // "savings". So the switch opens the settings first and asks for the passphrase only after the
  // change.
  const { user } = draw({
    walletLoader: { mixedAccount: 1, changeAccount: 2 },
    vsp: { balanceToMaintain: 0, account: "default", maxFeePercentage: 2 },
  });
  await user.click(screen.getByRole("switch", { name: "Turn on auto buyer" }));
  const dialog = within(await screen.findByRole("dialog"));
  await user.click(dialog.getByRole("combobox", { name: "From" }));
  await user.click(await screen.findByRole("option", { name: /savings/ }));
  await user.click(dialog.getByRole("button", { name: "Save" }));
  await user.click(screen.getByRole("switch", { name: "Turn on auto buyer" }));
  await screen.findByLabelText("Private Passphrase");
});

// Both units show the same stored 250,000,000 atoms. A typed 3 means 3 TAV, or 300,000,000 atoms,
// in the first case and 3 atoms in the second.
it.each([
  { unit: TAV, shown: "2.5", typed: "3", atoms: 300_000_000 },
  { unit: ATOMS, shown: "250000000", typed: "3", atoms: 3 },
])("the balance to maintain is shown and stored correctly in $unit", async ({ unit, shown, typed, atoms }) => {
  const { user, config } = draw({
    settings: { currencyDisplay: unit },
    vsp: { balanceToMaintain: 2.5 * UNIT_DIVISOR, account: "default", maxFeePercentage: 2 },
  });
  await user.click(screen.getByRole("button", { name: "Ticket Autobuyer Settings" }));
  const field = screen.getByLabelText<HTMLInputElement>("Balance to Maintain");
  expect(field.value).toBe(shown);
  const stored = () => config.values[AUTOBUYER_SETTINGS];
  // Saving without an edit must keep the amount, which fails if the unit is converted in only one
  // direction.
  await user.click(screen.getByRole("button", { name: "Save" }));
  await eventually(() => expect(stored()).toMatchObject({ balanceToMaintain: 2.5 * UNIT_DIVISOR }));
  await user.click(screen.getByRole("button", { name: "Ticket Autobuyer Settings" }));
  await user.clear(screen.getByLabelText("Balance to Maintain"));
  await user.type(screen.getByLabelText("Balance to Maintain"), `${typed}{Enter}`);
  await eventually(() => expect(stored()).toMatchObject({ balanceToMaintain: atoms }));
});
