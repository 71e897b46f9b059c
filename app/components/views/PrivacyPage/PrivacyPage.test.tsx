// @vitest-environment happy-dom
import { cleanup, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import type { WalletBridge } from "#app/bridge.ts";
import { memoryConfig } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";
import { heldCalls, openFakeWallet, testAccount } from "#test/page/fakeWallet.ts";
import { PrivacyPage } from "./index.ts";

// Vitest moves this call above the imports, so the page and whatever it imports get the test's
// bridge from the start.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
// Without this, the pages of earlier tests would stay in the document, and queries such as
// getByText would find several matches.
afterEach(cleanup);

/**
 * Taken from the signature of openFakeWallet, so that the states in these tests follow its type.
 */
type Changes = NonNullable<Parameters<typeof openFakeWallet>[1]>;

/**
 * The numbers are positions in the list of names in open: 1 is "mixed" and 2 is "unmixed".
 */
const mixer = { privacyEnabled: true, mixedAccount: 1, changeAccount: 2, mixedAccountBranch: 0 };

/**
 * Draws the page for a wallet whose mixer is set up, unless the test changes that. The properties
 * of walletLoader are merged one by one, so { privacyEnabled: false } keeps both mixer accounts,
 * while a given list of balances replaces the default list as a whole. The config is returned so
 * that a test can read what the page stored.
 */
const open = (state: Changes = {}, answers: Partial<WalletBridge> = {}) => {
  const config = memoryConfig();
  const bridge: Partial<WalletBridge> = {
    getWalletCfg: () => config,
    getPrivacyLogs: async () => "Mixing output",
    getBalance: async () => ({ ...testAccount(0, ""), spendable: 5e8 }),
    getNextAddress: async () => ({ address: "Tsomewhere", publicKey: "" }),
    ...answers,
  };
  const names = ["default", "mixed", "unmixed"];
  // The merged walletLoader and grpc must come after the spread state, or a test's partial objects
  // would replace the defaults completely.
  const page = openFakeWallet(bridge, {
    ...state,
    walletLoader: { ...mixer, ...state.walletLoader },
    grpc: { balances: names.map((name, number) => testAccount(number, name)), ...state.grpc },
  });
  // The route is set before drawing, because the page shows its tabs by path.
  page.history.push("/privacy");
  return { ...drawPage(<PrivacyPage />, page), config };
};

it.each([
  { wallet: "an ordinary wallet", state: {}, tabs: ["Privacy", "Security Center"] },
  { wallet: "one without privacy", state: { walletLoader: { privacyEnabled: false } }, tabs: ["Security Center"] },
  { wallet: "a Trezor's", state: { trezor: { enabled: true } }, tabs: ["Security Center"] },
])("$wallet has the tabs $tabs", ({ state, tabs }) => {
  open(state as Changes);
  expect(screen.getAllByRole("tab").map(({ textContent }) => textContent)).toEqual(tabs);
});

// The account's number sets its balance, so the amounts can't be mixed up: number 2, "unmixed",
// has 2e8 atoms and shows as 2.00, and number 1 shows as 1.00.
it("shows the balances of the list of accounts when the wallet's daemon doesn't answer", () => {
  const balances = ["default", "mixed", "unmixed"].map((name, number) => ({
    ...testAccount(number, name),
    spendable: number * 1e8,
  }));
  // With getBalance failing, the list of accounts is the only source left for the amounts.
  open({ grpc: { balances } }, { getBalance: () => Promise.reject("14 UNAVAILABLE") });
  const amountOf = (label: string) => screen.getByText(label).parentElement!.textContent;
  expect(amountOf("Unmixed Balance")).toMatch(/^2\.00/);
  expect(amountOf("Mixed Balance")).toMatch(/^1\.00/);
});

/**
 * Both have to be null, since Privacy shows the mixer's controls as soon as one account is set.
 */
const noMixer = { mixedAccount: null, changeAccount: null };

// The first wallet has just the "default" account, so the default names are free. The second uses
// the full list of open, where they are taken, and has to ask for other names.
it("suggests the default names for the mixer's accounts only while both are available", async () => {
  const { unmount } = open({ walletLoader: noMixer, grpc: { balances: [testAccount(0, "default")] } });
  expect(screen.getByRole("button", { name: "Create default Accounts" })).toBeTruthy();
  // The automatic cleanup runs only after the test, so the first page must go before the second
  // one is drawn.
  unmount();

  const getNextAccount = vi.fn(async (): Promise<never> => Promise.reject(new Error("the daemon is busy")));
  const { user } = open({ walletLoader: noMixer }, { getNextAccount });
  await user.click(screen.getByRole("button", { name: "Create Needed Accounts" }));
  await user.type(screen.getByLabelText("Private Passphrase"), "hunter2");
  const confirm = screen.getByRole("button", { name: "Continue" });
  await user.click(confirm);
  // A passphrase alone is not enough: both names are still empty, so the dialog is not valid yet.
  expect(getNextAccount).not.toHaveBeenCalled();
  await user.type(screen.getByLabelText("Mixed Account Name"), "clean");
  await user.type(screen.getByLabelText("Unmixed Account Name"), "dirty");
  await user.click(confirm);
  // A single call, because the first account already failed and the one for "dirty" is then not
  // tried.
  expect(getNextAccount.mock.calls).toEqual([["wallet", "hunter2", "clean"]]);

  // the typed names are kept for the next attempt, but not the passphrase
  await user.click(await screen.findByRole("button", { name: "Create Needed Accounts" }));
  // The names are held by ConfigMixer, which outlives the dialog.
  expect(screen.getByLabelText<HTMLInputElement>("Mixed Account Name").value).toBe("clean");
  expect(screen.getByLabelText<HTMLInputElement>("Private Passphrase").value).toBe("");
});

// The third case sets both flags, to check that the auto-buyer comes before the mixer in the
// status as well as on the button. In the last one neither runs, yet the mixer can't be started
// during the purchase.
it.each([
  { runs: "nothing", state: {}, status: "Mixer is not running", button: "Start Mixer", isEnabled: true },
  {
    runs: "the mixer",
    state: { grpc: { accountMixerRunning: true } },
    status: "Mixer is running",
    button: "Stop Mixer",
    isEnabled: true,
  },
  {
    runs: "the auto-buyer, and the mixer",
    state: { grpc: { accountMixerRunning: true }, vsp: { ticketAutoBuyerRunning: true } },
    status: "Autobuyer is running",
    button: "Stop Auto Buyer",
    isEnabled: true,
  },
  {
    runs: "a ticket purchase",
    state: { control: { purchaseTicketsRequestAttempt: true } },
    status: "Mixer is not running",
    button: "Start Mixer",
    isEnabled: false,
  },
])("while $runs runs, shows $status, and $button is enabled: $isEnabled", ({ state, status, button, isEnabled }) => {
  open(state as Changes);
  expect(screen.getByText(status)).toBeTruthy();
  expect(screen.getByRole<HTMLButtonElement>("button", { name: button }).disabled).toBe(!isEnabled);
});

// The log opens when the passphrase is submitted, before the outcome is known, so it is visible
// although the start fails. The button must be usable again for another attempt.
it("shows why the mixer can't start, and its log on request", async () => {
  const unlockAccount = vi.fn(async (): Promise<never> => Promise.reject(new Error("the daemon is busy")));
  const { user } = open({}, { unlockAccount });
  await user.click(screen.getByRole("button", { name: "Start Mixer" }));
  await user.type(screen.getByLabelText("Private Passphrase"), "hunter2{Enter}");
  expect(await screen.findByText(/the daemon is busy/)).toBeTruthy();
  expect(screen.getByLabelText<HTMLTextAreaElement>("Log").value).toBe("Mixing output");
  expect(screen.getByRole<HTMLButtonElement>("button", { name: "Start Mixer" }).disabled).toBe(false);
});

// The request for the log is held open until the test answers it. The balance changes from 5e8 to
// 7e8 in between, so the new amount can be seen only if the answer makes the page ask for the
// balance again.
it("updates the balances as soon as the mixer's log changes", async () => {
  const { call, asked } = heldCalls<[], string>();
  let spendable = 5e8;
  open({}, { getPrivacyLogs: call, getBalance: async () => ({ ...testAccount(0, ""), spendable }) });
  const mixed = screen.getByText("Mixed Balance").parentElement;
  await waitFor(() => expect(mixed?.textContent).toContain("5.00000"));
  spendable = 7e8;
  asked[0]!.answer("Completed a mix");
  await waitFor(() => expect(mixed?.textContent).toContain("7.00000"));
});

it("allows spending unmixed coins only after the phrase was typed, and forbids it at once", async () => {
  const { user, config } = open();
  const permission = () => screen.getByLabelText<HTMLInputElement>("Allow sending from unmixed accounts");
  const confirm = () => screen.getByRole<HTMLButtonElement>("button", { name: "Enable sending from unmixed accounts" });
  await user.click(permission());
  // Two near misses, one with a space at the end and one in quotes. The Enter key must not get
  // past the disabled button either.
  for (const typed of ["I understand the risks ", "'I understand the risks'"]) {
    await user.clear(screen.getByRole("textbox", { name: /Please type/ }));
    await user.type(screen.getByRole("textbox", { name: /Please type/ }), `${typed}{Enter}`);
    expect(confirm().disabled).toBe(true);
  }
  // The Cancel button has to be found after Escape, so that key must leave the dialog open.
  await user.keyboard("{Escape}");
  await user.click(screen.getByRole("button", { name: "Cancel" }));
  expect(permission().checked).toBe(false);

  await user.click(permission());
  // Typed without a click into the field, so the dialog must focus it on opening. The small "i"
  // shows that case doesn't matter.
  await user.keyboard("i understand the risks{Enter}");
  expect(screen.queryByRole("dialog")).toBeNull();
  await waitFor(() => expect(permission().checked).toBe(true));
  expect(config.values.send_from_unmixed).toBe(true);
  await user.click(permission());
  // Checked right after the click, without waiting: revoking needs no dialog and is stored at
  // once.
  expect([permission().checked, config.values.send_from_unmixed]).toEqual([false, false]);
});
