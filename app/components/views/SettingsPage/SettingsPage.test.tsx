// @vitest-environment happy-dom
import { act, cleanup, screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { afterEach, expect, it, vi } from "vitest";
import type { WalletBridge } from "#app/bridge.ts";
import { EXTERNALREQUEST_DEX } from "#app/constants/quelmont.ts";
import type { SettingsRecord } from "#app/reducers/settings.ts";
import { memoryConfig } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";
import { heldCalls, openFakeWallet, StreamSource } from "#test/page/fakeWallet.ts";
import { testState } from "#test/page/testState.ts";
import { SettingsPage } from "./index.ts";

// Vitest hoists this call above the imports, so the page and its actions already load the fake
// bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
// The log test switches to fake timers; restoring them here, even after a failure, keeps them out
// of the next test.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * Draws the whole settings page over a fake wallet and opens the named tab. changes adjusts the
 * starting settings, and answers replaces single bridge calls.
 */
const openPage = async (tab: string, changes: Partial<SettingsRecord> = {}, answers: Partial<WalletBridge> = {}) => {
  // Stands for the global config; the tests check what has been written to it.
  const stored = memoryConfig({ network: "mainnet", theme: "light", proxy_type: null, proxy_location: null });
  // One object serves as both current and temporary settings below, so the page starts without a
  // pending edit.
  const currentSettings = { ...testState().settings.currentSettings, ...changes };
  // Default answers that let closing and restarting succeed. The answers of a test are spread last
  // and so win over them.
  const bridge = {
    getGlobalCfg: () => stored,
    getWalletCfg: () => memoryConfig(),
    reloadAllowedExternalRequests: async () => true as const,
    setSelectedWallet: () => true as const,
    setPreviousWallet: async () => true as const,
    cleanPrivacyLogs: async () => new Uint8Array(),
    setupProxy: () => {},
    stopWallet: async () => true,
    dropVava: async () => {},
    stopDaemon: async () => true,
    ...answers,
  };
  const page = openFakeWallet(bridge, {
    settings: { currentSettings, tempSettings: currentSettings },
    daemon: { walletReady: true },
  });
  drawPage(<SettingsPage />, page);
  const openTab = (name: string) => userEvent.click(screen.getByRole("tab", { name }));
  await openTab(tab);
  // stored is the config's values object, which tests read again after an edit. settings is a
  // function because the store's state has to be fetched afresh each time.
  return { ...page, stored: stored.values, openTab, settings: () => page.store.getState().settings };
};

/**
 * Picks an option the way a keyboard and mouse user would: the arrow key opens the list, and the
 * option can be found only after that.
 */
const choose = async (label: string, option: string) => {
  await userEvent.type(screen.getByRole("combobox", { name: label }), "{ArrowDown}");
  await userEvent.click(screen.getByRole("option", { name: option }));
};

// Three ways to leave the dialog without confirming. The tab is queried with hidden: true because
// an open dialog can take the rest of the page out of the accessibility tree.
it.each([
  { answer: "Cancel", by: () => userEvent.click(screen.getByRole("button", { name: "Cancel" })) },
  { answer: "the escape key", by: () => userEvent.keyboard("{Escape}") },
  { answer: "another tab", by: () => userEvent.click(screen.getByRole("tab", { name: "General", hidden: true })) },
])("asks for a confirmation before an edit that needs a restart; $answer cancels it", async ({ by }) => {
  const { stored, settings } = await openPage("Connectivity");
  await choose("Network", "Testnet");
  // textContent is compared as it is, so both spaces after the full stop matter.
  expect(screen.getByRole("dialog").textContent).toContain("requires Quelmont to be restarted.  Please");
  await by();
  expect(screen.queryByRole("dialog")).toBeNull();
  // Cancelling has to put the edited network back as well as leave the config alone.
  expect(settings()).toMatchObject({ settingsChanged: false, tempSettings: { network: "mainnet" } });
  expect(stored.network).toBe("mainnet");
});

it("shows that the wallet is closing, also while its daemon does not answer", async () => {
  // Keeps stopWallet pending until the test answers it, which makes the closing state long enough
  // to observe.
  const stopping = heldCalls<[], boolean>();
  const { history } = await openPage("General", {}, { stopWallet: stopping.call });
  const close = screen.getByRole<HTMLButtonElement>("button", { name: "Close Wallet" });
  await userEvent.click(close);
  await userEvent.click(screen.getByRole("button", { name: "Confirm" }));
  // The button is checked only once the stop request has arrived, and before it is answered.
  await waitFor(() => expect(stopping.asked).toHaveLength(1));
  expect([close.disabled, close.getAttribute("aria-busy")]).toEqual([true, "true"]);
  stopping.asked[0]!.answer(true);
  await waitFor(() => expect(history.location.pathname).toBe("/getstarted/initial"));
});

it("restarts after the confirmation, with the new settings", async () => {
  const { stored, history } = await openPage("Connectivity");
  await choose("Proxy Type", "SOCKS5");
  await userEvent.type(screen.getByLabelText("Proxy Location"), "127.0.0.1:9050{Enter}");
  // Enter in the address field must not save anything yet; the value is written only after the
  // button and then the dialog's Save.
  expect(stored.proxy_type).toBeNull();
  await userEvent.click(screen.getByRole("button", { name: "Save proxy settings" }));
  await userEvent.click(screen.getByRole("button", { name: "Save" }));
  await waitFor(() => expect(history.location.pathname).toBe("/getstarted"));
  expect(stored).toMatchObject({ proxy_type: "PROXYTYPE_SOCKS5", proxy_location: "127.0.0.1:9050" });
});

it("asks before a restart what it asks before closing the wallet", async () => {
  const { store, stored } = await openPage("Connectivity");
  // Puts the store in the state of a running mixer. void keeps act from receiving the dispatch
  // result, which it would otherwise treat as asynchronous if it were a promise.
  act(() => void store.dispatch({ type: "RUNACCOUNTMIXER_SUCCESS", mixerStreamer: new StreamSource().stream() }));
  await choose("Network", "Testnet");
  // The mixer warning takes part in the restart question; the network is stored once the user
  // closes anyway.
  expect(screen.getByRole("dialog").textContent).toContain("Account mixer is running");
  await userEvent.click(screen.getByRole("button", { name: "Close Anyway" }));
  await waitFor(() => expect(stored.network).toBe("testnet"));
});

it("a new proxy can be saved by keyboard: the button follows its address, also after cancelling", async () => {
  await openPage("Connectivity");
  await userEvent.type(screen.getByLabelText("Proxy Location"), "127.0.0.1:9050");
  // One Tab press from the address must land on the save button, so the button has to be enabled
  // and next in the focus order.
  await userEvent.tab();
  expect(document.activeElement?.textContent).toBe("Save proxy settings");
  await userEvent.keyboard("{Enter}");
  expect(screen.getByRole("dialog").textContent).toContain("Reset required");
  await userEvent.keyboard("{Escape}");
  // Focus returns to the button after the dialog has closed, possibly a moment later, hence the
  // wait.
  await waitFor(() => expect(document.activeElement?.textContent).toBe("Save proxy settings"));
});

it("saves peers while they are typed, and only when they change", async () => {
  const { stored, store } = await openPage("Connectivity", { spvConnect: ["a"] });
  // Counts the snackbar messages as a measure of how often something was saved.
  const notices = () => store.getState().snackbar.messages.length;
  const peers = screen.getByLabelText("SPV Connect");
  // Deletes the a and types it again, so Enter finds the same value as before and no notice may
  // appear.
  await userEvent.type(peers, "{Backspace}a{Enter}");
  expect(notices()).toBe(0);
  // The text is now "a, b:1". It is split at the comma and the space stays, giving "a" and " b:1".
  // Enter and then leaving the field together produce one notice, since the second finds nothing
  // changed.
  await userEvent.type(peers, ", b:1{Enter}");
  await userEvent.tab();
  expect(stored.spv_connect).toEqual(["a", " b:1"]);
  expect(notices()).toBe(1);
  // An emptied field is stored as an empty list, not as a list with one empty entry.
  await userEvent.clear(peers);
  await userEvent.tab();
  expect(stored.spv_connect).toEqual([]);
});

// Each flag pairs with the one control it locks.
it.each([
  { flag: "networkFromCli", locked: "Network" },
  { flag: "spvModeFromCli", locked: "SPV" },
  { flag: "daemonStartAdvancedFromCli", locked: "Adv. Daemon Startup" },
  { flag: "spvConnectFromCli", locked: "SPV Connect" },
])("$locked cannot be changed when it is set on the command line", async ({ flag, locked }) => {
  await openPage("Connectivity", { [flag]: true });
  // Collects the tab's comboboxes and text fields, including comboboxes hidden from the
  // accessibility tree, so that a control locked by mistake shows up too.
  const controls = [
    ...screen.getAllByRole<HTMLInputElement>("combobox", { hidden: true }),
    ...screen.getAllByRole<HTMLInputElement>("textbox"),
  ];
  const disabled = controls.filter((control) => control.disabled);
  // Exactly one control may be disabled, the one with the expected label.
  expect(disabled).toEqual([screen.getByLabelText(locked)]);
  // The pointer goes to the span around the control, as a disabled control doesn't take part in
  // pointer events like an enabled one.
  await userEvent.hover(disabled[0]!.closest("span")!);
  expect(screen.getByRole("tooltip").textContent).toContain("command-line option");
});

it("allows and forbids external services in the order of the clicks, and keeps those that it doesn't show", async () => {
  const { stored } = await openPage("Privacy and Security", { allowedExternalRequests: [EXTERNALREQUEST_DEX] });
  // Update Check is clicked first and last, so it is added and removed again. The DEX entry has no
  // checkbox on this tab and must keep its place at the front.
  for (const name of [/Update Check/, /Network Information/, /Civara/, /Update Check/]) {
    await userEvent.click(screen.getByRole("checkbox", { name }));
  }
  expect(stored.allowed_external_requests).toEqual([
    EXTERNALREQUEST_DEX,
    "EXTERNALREQUEST_NETWORK_STATUS",
    "EXTERNALREQUEST_CIVARA",
  ]);
});

it("discovers used addresses with the typed gap limit, and again after a failed rescan", async () => {
  // Silences console.error, as this test makes a rescan fail on purpose.
  vi.spyOn(console, "error").mockImplementation(() => {});
  const discoverUsage = vi.fn().mockResolvedValue({});
  const failures: ((error: string) => void)[] = [];
  // A fake rescan stream that never reports by itself. It keeps the listeners for "error", so the
  // test can choose the moment of failure.
  const rescan = () => ({
    cancel: () => {},
    on: (event: string, listener: never) => event === "error" && failures.push(listener),
  });
  const answers = { discoverUsage, loadActiveDataFilters: async () => ({}), rescan: rescan as never };
  await openPage("General", { gapLimit: 20 }, answers);
  const open = screen.getByRole<HTMLButtonElement>("button", { name: "Discover Address Usage" });
  await userEvent.click(open);
  const dialog = within(screen.getByRole("dialog"));
  // An empty gap limit must show the message rather than count as a number.
  await userEvent.clear(dialog.getByLabelText("Gap Limit"));
  expect(dialog.getByText("Fill all fields.")).toBeTruthy();
  // The letters are dropped while typing, so "x4o0" becomes 40.
  await userEvent.type(dialog.getByLabelText("Gap Limit"), "x4o0");
  // The dialog must still be usable after Escape, with the typed 40 kept for the click that
  // follows.
  await userEvent.keyboard("{Escape}");
  await userEvent.click(dialog.getByRole("button", { name: "Discover Address Usage" }));
  expect(discoverUsage.mock.calls).toEqual([["wallet", 40]]);
  // A registered error listener shows that the rescan has begun; from then until the failure the
  // button stays disabled.
  await waitFor(() => expect(failures).toHaveLength(1));
  expect(open.disabled).toBe(true);
  act(() => failures[0]!("the daemon is gone"));
  expect(open.disabled).toBe(false);
});

it("updates every readable log while the tab is open", async () => {
  // The fake clock also moves on with real time, without which user events and waitFor could hang
  // on their own timers.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  // getVavaLogs reads this variable on each call, so appending to it acts like a growing log file.
  let lines = "first\n";
  const bytes = (text: string) => new TextEncoder().encode(text);
  const getVavaLogs = vi.fn(async () => bytes(lines));
  const { openTab } = await openPage(
    "Logs",
    {},
    {
      getVavaLogs,
      getVaviduridLogs: async () => bytes("wallet: ✓"),
      // One failing log must not stop the others from being shown; its own text stays empty.
      getQuelmontLogs: async () => {
        throw "Error getting quelmont logs";
      },
      getZeriraLogs: async () => bytes(""),
    },
  );
  // Opens three logs one after another; texts() then returns their contents in the order on the
  // page.
  for (const name of ["vava", "vavidurid", "quelmont"]) await userEvent.click(screen.getByRole("button", { name }));
  const texts = () => screen.getAllByRole<HTMLTextAreaElement>("textbox").map(({ value }) => value);
  await waitFor(() => expect(texts()).toEqual(["first\n", "wallet: ✓", ""]));
  lines += "second\n";
  // Two seconds must be enough for at least one refresh to bring in the second line.
  await act(() => vi.advanceTimersByTimeAsync(2000));
  expect(texts()[0]).toBe("first\nsecond\n");
  await openTab("Sources");
  // The count is taken after leaving the tab. If ten more seconds add no call, the polling has
  // ended with the tab.
  const asked = getVavaLogs.mock.calls.length;
  await act(() => vi.advanceTimersByTimeAsync(10_000));
  expect(getVavaLogs).toHaveBeenCalledTimes(asked);
});
