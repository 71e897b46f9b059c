/*
 * Checks the three state machines of the start without pages, daemon or wallet. Entry actions do
 * nothing here unless a mock is provided, so the tests send by hand the events that the steps and
 * screens would send, then read the snapshot. Most tests go through `after`, which plays a list of
 * events on a fresh `getStartedMachine`; `creationAfter` does the same for the creation alone. The
 * retry test needs control of the clock, and one test follows the passphrase from the creation's
 * child to the setup's child.
 */
import { expect, it, onTestFinished, vi } from "vitest";
import { createActor } from "xstate";
import type { SelectedWallet } from "#app/constants/channels.ts";
import { type CreateWalletEvent, type CreateWalletInput, CreateWalletMachine } from "./CreateWalletMachine.ts";
import { type GetStartedEvent, getStartedMachine, LIST_RETRY_MS } from "./getStartedMachine.ts";
import { SetupWalletConfigMachine } from "./SetupWalletConfigMachine.ts";

const mine: SelectedWallet = { label: "mine", network: "testnet", finished: true, value: { wallet: "mine" } };
const credentials = { rpc_user: "u", rpc_pass: "p", rpc_cert: "c", rpc_host: "h", rpc_port: "1" };

/** The state after these events, and how often the list of wallets was entered. */
const after = (...events: GetStartedEvent[]) => {
  // Counts the runs of the action, which happen on entering the list and also on LIST_WALLETS.
  const isAtChoosingWallet = vi.fn();
  const chart = createActor(getStartedMachine.provide({ actions: { isAtChoosingWallet } })).start();
  for (const event of events) chart.send(event);
  // Events are processed synchronously, so the snapshot already shows the last one. It doesn't
  // follow later events: a test that sends more has to ask `chart` again.
  const { value, context } = chart.getSnapshot();
  return { chart, value, context, lists: isAtChoosingWallet.mock.calls.length };
};
/**
 * A nested state's value is an object such as `{ startMachine: "preStart" }`, which gives
 * "preStart". A top-level state without inner ones is already a text and is returned as it is.
 */
const state = (value: unknown) => (typeof value === "object" ? Object.values(value!)[0] : value);

/**
 * Sends all three start events with the same flags, so the guards have to pick the right one.
 * After the first match, the new state ignores the rest.
 */
const startNode = (modes: { isSPV?: boolean; isAdvancedDaemon?: boolean }): GetStartedEvent[] => [
  { type: "START_SPV", ...modes },
  { type: "START_ADVANCED_DAEMON", ...modes },
  { type: "START_REGULAR_DAEMON", ...modes },
];
/**
 * The short way to the list: this event has no guard in `preStart`, so no node has to be started
 * first.
 */
const choosing: GetStartedEvent = { type: "CHOOSE_WALLET", isSPV: true };
/**
 * Passes `choosingWallet`, `startingWallet` and `walletDiscoverAccountsPassInput`, and ends in
 * `syncingRPC` with both the wallet and the passphrase stored.
 */
const syncing: GetStartedEvent[] = [
  choosing,
  { type: "SUBMIT_CHOOSE_WALLET", selectedWallet: mine },
  { type: "WALLET_DISCOVERACCOUNTS_PASS" },
  { type: "SETPASSPHRASE", passPhrase: "secret" },
];

// In the command line's case the later start events must have no effect, because
// `connectingDaemon` doesn't handle them.
it.each<{ road: string; events: GetStartedEvent[]; leadsTo: string }>([
  { road: "neither mode", events: startNode({}), leadsTo: "startingDaemon" },
  { road: "advanced mode", events: startNode({ isAdvancedDaemon: true }), leadsTo: "startAdvancedDaemon" },
  { road: "SPV", events: startNode({ isSPV: true }), leadsTo: "startSpv" },
  {
    road: "a node on the command line",
    events: [{ type: "START_CLI_REMOTE_DAEMON", remoteCredentials: credentials }, ...startNode({})],
    leadsTo: "connectingDaemon",
  },
  {
    road: "an error of the node",
    events: [...startNode({}), { type: "ERROR_STARTING_DAEMON", payload: { error: "no space" } }],
    leadsTo: "daemonError",
  },
])("with $road leads to $leadsTo", ({ events, leadsTo }) => {
  expect(state(after(...events).value)).toBe(leadsTo);
});

it.each<{ end: string; event: GetStartedEvent; error?: string }>([
  { end: "failed synchronisation", event: { type: "ERROR_SYNCING_WALLET", payload: { error: "lost" } }, error: "lost" },
  { end: "cancelled synchronisation", event: { type: "CANCEL_SYNCING_WALLET" } },
])("after a $end contains neither the wallet nor its passphrase", ({ event, error }) => {
  // Shows first that both values were stored; otherwise finding them undefined afterwards would
  // prove nothing.
  expect(after(...syncing).context).toMatchObject({ selectedWallet: mine, passPhrase: "secret" });
  const { value, context } = after(...syncing, event);
  expect(state(value)).toBe("choosingWallet");
  expect(context).toMatchObject({ selectedWallet: undefined, passPhrase: undefined, error });
});

it.each([1, 2, 3])("can be cancelled at step %i of a wallet's opening", (steps) => {
  // Step 1 keeps two events and stops in `startingWallet`, step 2 in
  // `walletDiscoverAccountsPassInput` and step 3 in `syncingRPC`.
  const { chart } = after(...syncing.slice(0, steps + 1));
  chart.send({ type: "CANCEL_SYNCING_WALLET" });
  expect(state(chart.getSnapshot().value)).toBe("choosingWallet");
});

it("reads the list of wallets whenever it is entered, also after it could not be read", () => {
  const events: GetStartedEvent[] = [choosing, { type: "AVAILABLE_WALLET_ERROR", error: "no access" }];
  const failed = after(...events);
  // One call, from the entry: the failure only schedules the next reading, and this line runs
  // before that delay is over.
  expect(failed.lists).toBe(1);
  expect(failed.context.availableWalletsError).toBe("no access");
  // Leaving for `preCreateWallet` clears the list's error, and BACK enters the list a second time.
  const back = after(...events, { type: "CREATE_WALLET" }, { type: "BACK" });
  expect(back.lists).toBe(2);
  expect(back.context.availableWalletsError).toBeUndefined();
});

it("reads the list of wallets again until that succeeds", () => {
  // Has to come before the first failure, or the retry would be scheduled on the real clock.
  vi.useFakeTimers();
  // Registered at once, so that the real timers return even if an assertion below fails.
  onTestFinished(() => void vi.useRealTimers());
  const isAtChoosingWallet = vi.fn();
  const chart = createActor(getStartedMachine.provide({ actions: { isAtChoosingWallet } })).start();
  chart.send(choosing);
  for (const error of ["no access", "still no access"]) {
    chart.send({ type: "AVAILABLE_WALLET_ERROR", error });
    vi.advanceTimersByTime(LIST_RETRY_MS);
    // The retry has run by now, but the mock reports no result, so the error remains until
    // WALLETS_LISTED.
    expect(chart.getSnapshot().context.availableWalletsError).toBe(error);
  }
  chart.send({ type: "WALLETS_LISTED" });
  vi.advanceTimersByTime(LIST_RETRY_MS);
  expect(chart.getSnapshot().context.availableWalletsError).toBeUndefined();
  // One call on entry and one after each of the two failures. The last advance of the clock adds
  // none, as no retry is pending.
  expect(isAtChoosingWallet).toHaveBeenCalledTimes(3);
});

it("shows the error of a failed creation only until the user returns to the list", () => {
  const failed: GetStartedEvent[] = [choosing, { type: "CREATE_WALLET" }, { type: "ERROR", error: "no such device" }];
  expect(after(...failed).context.error).toBe("no such device");
  expect(after(...failed, { type: "BACK" }).context.error).toBeUndefined();
});

it("continues with the passphrase from the creation's state machine, and stops that one", () => {
  const { chart, context } = after(
    choosing,
    { type: "CREATE_WALLET", isNew: false },
    { type: "SHOW_CREATE_WALLET", isNew: false },
  );
  // The creation's events go to this child, not to the chart, which hears only of the outcome.
  const creation = context.createWalletRef!;
  creation.send({ type: "RESTORE_WALLET", isRestore: true });
  creation.send({ type: "VALIDATE_DATA", seed: "00ff", passPhrase: "secret" });
  creation.send({ type: "CONTINUE" });
  creation.send({ type: "WALLET_CREATED" });
  const { value, context: then } = chart.getSnapshot();
  expect(state(value)).toBe("preStart");
  // `isRestoreNewWallet` follows from `isNew: false` in CREATE_WALLET and outlasts the creation;
  // the reference to the child is gone.
  expect(then).toMatchObject({ passPhrase: "secret", isRestoreNewWallet: true, createWalletRef: undefined });

  chart.send({ type: "SUBMIT_CHOOSE_WALLET", selectedWallet: mine });
  chart.send({ type: "SYNC_RPC" });
  chart.send({ type: "SHOW_SETTING_UP_WALLET" });
  // Reads the setup child's own context, to show that the values arrived there and not just in the
  // parent.
  const setUp = chart.getSnapshot().context.settingUpWalletRef!.getSnapshot();
  expect(setUp.context).toMatchObject({ selectedWallet: mine, isRestoreNewWallet: true, passPhrase: "secret" });
});

const creationAfter = (input: CreateWalletInput, ...events: CreateWalletEvent[]) => {
  const chart = createActor(CreateWalletMachine, { input }).start();
  for (const event of events) chart.send(event);
  return chart.getSnapshot();
};

it("keeps the fields that a validation leaves out, and clears those that are empty texts", () => {
  const write: CreateWalletEvent = { type: "RESTORE_WALLET", isRestore: true };
  const typed: CreateWalletEvent = { type: "VALIDATE_DATA", seed: "00ff", passPhrase: "secret", error: "too short" };
  // The second validation has neither seed nor passphrase, so both stay, while its empty error
  // replaces "too short".
  const { context } = creationAfter({}, write, typed, { type: "VALIDATE_DATA", error: "" });
  expect(context).toMatchObject({ seed: "00ff", passPhrase: "secret", error: "" });
  // Here an empty seed and passphrase are given and replace the old values, and the error, left
  // out, stays.
  const emptied = creationAfter({}, write, typed, { type: "VALIDATE_DATA", seed: [], passPhrase: "" });
  expect(emptied.context).toMatchObject({ seed: [], passPhrase: "", error: "too short" });
});

// Going back empties the seed unless `isTestNet` is true; the mnemonic stays in both cases.
it.each([
  { isTestNet: false, seed: [] },
  { isTestNet: true, seed: "00ff" },
])("back at the new seed, with isTestNet $isTestNet, has the seed $seed", ({ isTestNet, seed }) => {
  const { value, context } = creationAfter(
    { isNew: true },
    { type: "CREATE_WALLET", isNew: true },
    { type: "CONTINUE" },
    { type: "SEED_GENERATED", payload: { mnemonic: "two words", seed: "00ff" } },
    { type: "CONTINUE" },
    { type: "BACK", isTestNet },
  );
  expect(value).toBe("newWallet");
  expect(context).toMatchObject({ mnemonic: "two words", seed, passPhrase: "" });
});

it("shows a setup step's error until the next step", () => {
  const chart = createActor(SetupWalletConfigMachine, { input: {} }).start();
  // Two steps forward reach `processingManagedTickets`, so that BACK has an earlier step to return
  // to.
  for (const type of ["CONTINUE", "CONTINUE"] as const) chart.send({ type });
  chart.send({ type: "ERROR", error: "refused" });
  expect(chart.getSnapshot()).toMatchObject({ value: "processingManagedTickets", context: { error: "refused" } });
  chart.send({ type: "BACK" });
  expect(chart.getSnapshot()).toMatchObject({ value: "processingUnmanagedTickets", context: { error: undefined } });
});
