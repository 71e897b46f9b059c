/** Manages the simulated Trezor with every command. */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import * as selectors from "#app/selectors/index.ts";
import { configureStore, createPageHistory } from "#app/store/index.ts";
import { placesOf } from "#simnet/trezord/control.ts";
import { makeFirmware } from "#simnet/trezord/firmware.ts";
import { answerConfirmations, startBridge, useTemporaryHome } from "#test/bridge/testBridge.ts";
import { eventually } from "#test/eventually.ts";
import { runTrezorBridge } from "#test/harness/trezorBridge.ts";
import { putBridge } from "#test/page/bridge.ts";
import { shortenPauses } from "#test/page/pauses.ts";
import { testState } from "#test/page/testState.ts";
import { changeWallet } from "../core/walletChanges.ts";
import * as trezor from "../TrezorActions.ts";

// Vitest moves this call above the imports, so the actions imported here already get the test's
// bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

let bridge: Awaited<ReturnType<typeof runTrezorBridge>>;
let main: ReturnType<typeof startBridge>;
let store: ReturnType<typeof configureStore>;
let history: ReturnType<typeof createPageHistory>;
let restoreHome: () => void;

beforeEach(async () => {
  shortenPauses();
  vi.spyOn(console, "log").mockImplementation(() => {});
  restoreHome = useTemporaryHome();
  bridge = await runTrezorBridge();
  // The answers are copied, so a test can replace one in main.answers without changing the
  // bridge's own object.
  main = startBridge({ ...bridge.answers });
  // The page's bridge is in place before the store is created, and so before any action can call
  // it.
  putBridge(main);
  history = createPageHistory("/home");
  store = configureStore(testState({}), history);
});
afterEach(async () => {
  // Comes first, since stopping the support still needs the bridge and the temporary home that the
  // next lines take away.
  await store.dispatch(trezor.disableTrezor());
  bridge.remove();
  restoreHome();
});

/**
 * A function, because each dispatch can replace the state: a value kept from before would never
 * show the change that a test waits for.
 */
const state = () => store.getState().trezor;
/**
 * Reduces each notice to its text's id and its values. A message without an id gives false in the
 * first place, so it can't pass for an expected one.
 */
const notices = () =>
  store.getState().snackbar.messages.map(({ message, values }) => ["id" in message && message.id, values]);

/** Connects the simulated device and selects it. */
const connect = async (handling: Parameters<typeof bridge.device.change>[0] = {}) => {
  // The device gets its handling before the support is enabled, so the page meets it in that state
  // from the start.
  await bridge.device.change(handling);
  await store.dispatch(trezor.enableTrezor());
  // Enabling can be done before a device is selected. The test goes on when the attempt is over
  // and an id is there, since most commands need a selected device.
  await eventually(() => expect(state()).toMatchObject({ connectAttempt: false, device: expect.any(String) }));
  return state().device;
};

/** Answers all PIN prompts until the work is done. */
const withPin = async (pin: string, work: Promise<unknown>) => {
  let isOver = false;
  // finally runs on success and on failure, so the loop ends either way. The promise that it
  // returns keeps the outcome, and a failure of the work still reaches the test at the end.
  const over = work.finally(() => {
    isOver = true;
  });
  while (!isOver) {
    const { matrix } = (await bridge.device.look()).display;
    // Both sides must be ready: the device shows its matrix, and the page has noted that it waits
    // for a PIN. The matrix is looked up in each round, since the places to press depend on the
    // one shown now.
    if (matrix && state().waitingForPin) store.dispatch(trezor.submitPin(placesOf(pin, matrix)));
    // Gives the page and the device time to go on. Without a pause that lets other work run, the
    // loop could keep polling a state that can't change.
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
  return over;
};

it("connects to a device again after the support was disabled, however quickly", async () => {
  const device = await connect();
  // Not awaited, so that the support is enabled again while the disabling may still be under way.
  // The next line shows that the state changes at once.
  void store.dispatch(trezor.disableTrezor());
  expect(state()).toMatchObject({ enabled: false });
  await store.dispatch(trezor.enableTrezor());
  await eventually(() => expect(state()).toMatchObject({ enabled: true, device, connectAttempt: false }));
  // The device came back although the program was told to stop just once, by the disabling above.
  expect(main.sentOn("stop-trezord")).toHaveLength(1);
});

it("isn't blocked by a bridge program that no longer answers", async () => {
  const { "ask-trezord": answer } = main.answers;
  // The promise never settles, as with a program that hangs.
  main.answers["ask-trezord"] = () => new Promise(() => {});
  await store.dispatch(trezor.enableTrezor());
  // Waits until the question is really pending; otherwise the support might be disabled before
  // anything could block it.
  await eventually(() => expect(main.sentOn("ask-trezord")).toHaveLength(1));
  // This await is part of the check: if disabling waited for the answer, the test would never get
  // past it.
  await store.dispatch(trezor.disableTrezor());
  expect(state()).toMatchObject({ enabled: false, connectAttempt: false });
  main.answers["ask-trezord"] = answer;
  await store.dispatch(trezor.enableTrezor());
  await eventually(() => expect(state().device).toBeTruthy());
});

it("restarts the bridge program after it was killed", async () => {
  const device = await connect();
  bridge.stop();
  await eventually(() => expect(state()).toMatchObject({ device: undefined, connected: false }));
  // No eventually is needed after this: the promise of connect is done when the device is selected
  // again.
  await store.dispatch(trezor.connect());
  expect(state()).toMatchObject({ device, connectAttempt: false });
});

it("keeps the reason why the bridge program doesn't start, until it does", async () => {
  const { "start-trezord": start } = main.answers;
  // An answer that is an Error makes the call fail with its message, which must reach both the
  // caller and trezordError.
  main.answers["start-trezord"] = new Error("Another program uses the port");
  await expect(store.dispatch(trezor.enableTrezor())).rejects.toThrow("Another program uses the port");
  expect(state().trezordError).toBe("Another program uses the port");
  main.answers["start-trezord"] = start;
  await store.dispatch(trezor.connect());
  expect(state()).toMatchObject({ trezordError: undefined, device: expect.any(String) });
});

it("needs the udev rules only where it needs the device", async () => {
  main.answers["needs-udev-rules"] = { needs: true };
  // Without a device to be found, the missing rules are the state that the page reports.
  await bridge.device.change({ isPluggedIn: false });
  await store.dispatch(trezor.enableTrezor());
  await eventually(() => expect(state()).toMatchObject({ udevError: true, connectAttempt: false }));
  // A command that needs the device names the rules as the reason, yet the page stays where it
  // was, as the path on the next line shows.
  await expect(store.dispatch(trezor.getFeatures())).rejects.toThrow("udev rules");
  expect(history.location.pathname).toBe("/home");
  await bridge.device.change({ isPluggedIn: true });
  await eventually(() => expect(state()).toMatchObject({ udevError: false, device: expect.any(String) }));
});

it.each(["1", "T"] as const)("manages a device of model %s", async (model) => {
  const first = await connect({ model });
  // The toggles take their direction from the settings in the store, so these are read from the
  // device first.
  await store.dispatch(trezor.getFeatures());

  // The first toggle sets a PIN and the second removes it. Each may prompt more than once, and
  // withPin answers every prompt with the same PIN.
  await withPin("4711", store.dispatch(trezor.togglePinProtection()));
  expect(state()).toMatchObject({ pinProtection: true, waitingForPin: false, performingOperation: false });
  await withPin("4711", store.dispatch(trezor.togglePinProtection()));
  expect(state().pinProtection).toBe(false);

  await store.dispatch(trezor.togglePassPhraseProtection());
  expect(state()).toMatchObject({ passphraseProtection: true, confirmingTogglePassphrase: true });
  // Stands for the user's answer to the confirmation that the toggle left open.
  store.dispatch({ type: "TRZ_TOGGLEPASSPHRASEPROTECTION_CONFIRMED" });

  await store.dispatch(trezor.changeToTavrelHomeScreen());
  // The sizes differ by model, so this proves that the image was chosen for the device's own
  // model.
  expect((await bridge.device.look()).homeScreenSize).toBe(model === "T" ? 2517 : 1024);
  await store.dispatch(trezor.changeLabel("Täsch"));
  expect(state().deviceLabel).toBe("Täsch");

  // This device needs no backup, so the command fails. It doesn't throw, and the failure appears
  // below as the notice "already backed up".
  await store.dispatch(trezor.backupDevice());
  await store.dispatch(trezor.wipeDevice());
  await eventually(() => expect(state()).toMatchObject({ deviceLabel: "" }));
  // A wiped device comes back under another id, so the page must have selected it anew.
  expect(state().device).not.toBe(first);
  await store.dispatch(trezor.initDevice());
  expect((await bridge.device.look()).confirmed).toHaveLength(25);
  // One notice for each of the eight commands, in their order. The first three carry the label
  // from before changeLabel.
  expect(notices()).toEqual([
    ["trezor.pinProtectionSuccess.enabled", { label: "My Trezor" }],
    ["trezor.pinProtectionSuccess.disabled", { label: "My Trezor" }],
    ["trezor.passphraseProtectionSuccess.enabled", { label: "My Trezor" }],
    ["trezor.changeHomeScreen.success", undefined],
    ["trezor.changeLabel.success", { label: "Täsch" }],
    ["snackbar.defaults.error", { originalError: "already backed up" }],
    ["trezor.wipeDevice.success", undefined],
    ["trezor.initDevice.success", undefined],
  ]);
  expect(state()).toMatchObject({ performingOperation: false, openCalls: 0 });
});

it("completes a backup, whose words the device shows only once, before the wallet closes", async () => {
  // With buttons on "wait" the device stops at its question, which leaves time to close the wallet
  // in the middle of the backup.
  await connect({ needsBackup: true, buttons: "wait" });
  store.dispatch({ type: "SESSION_OPENED" });
  const backingUp = store.dispatch(trezor.backupDevice());
  await eventually(async () => expect((await bridge.device.look()).display.isAsking).toBe(true));
  // Not awaited: the closing has to wait for the backup, which can't end before the button is
  // pressed below.
  const closing = store.dispatch(changeWallet(async () => store.dispatch({ type: "SESSION_ENDED" })));
  expect(selectors.isBackingUpTrezor(store.getState())).toBe(true);
  await bridge.device.change({ buttons: "confirm" });
  // Answers the question that is already open; the handling set above serves those that follow.
  await bridge.device.press("confirm");
  await Promise.all([backingUp, closing]);
  expect(await bridge.device.look()).toMatchObject({ needsBackup: false, hasUnfinishedBackup: false });
  expect(notices().at(-1)).toEqual(["trezor.backupDevice.success", undefined]);
});

it("recovers a device word by word, in the order that it requests", async () => {
  await connect();
  await store.dispatch(trezor.wipeDevice());
  // Gives 24 words, 23 times "abandon" and then "art", as many as recoverDevice asks for with its
  // word_count.
  const words = `${"abandon ".repeat(23)}art`.split(" ");
  const recovering = store.dispatch(trezor.recoverDevice());
  for (const _ of words) {
    await eventually(() => expect(state().waitingForWord).toBe(true), 5);
    const [line] = (await bridge.device.look()).display.lines;
    // The device's first line names the number of the word it wants, counted from 1. For 24 the
    // match turns into the number 24, and index 23 gives "art".
    store.dispatch(trezor.submitWord(words[Number(line!.match(/\d+/)) - 1]!));
  }
  await recovering;
  expect(notices().at(-1)).toEqual(["trezor.recoverDevice.success", undefined]);
  // The label comes from NEW_DEVICE and is read back from the device after the recovery.
  expect(state()).toMatchObject({ performingRecoverDevice: false, deviceLabel: "New TAV Trezor" });
});

it("closes an open prompt when the user cancels, also between two questions, and when the device is unplugged", async () => {
  await connect();
  const toggling = store.dispatch(trezor.togglePinProtection());
  await eventually(() => expect(state().waitingForPin).toBe(true));
  await store.dispatch(trezor.cancelCurrentOperation());
  expect(state()).toMatchObject({ waitingForPin: false, performingOperation: false });
  // Resolves although the operation was cancelled, since the command turns its failure into a
  // notice.
  await toggling;
  expect(notices().at(-1)).toEqual(["snackbar.defaults.error", { originalError: "Cancelled" }]);

  await store.dispatch(trezor.wipeDevice());
  const recovering = store.dispatch(trezor.recoverDevice());
  await eventually(() => expect(state().waitingForWord).toBe(true));
  store.dispatch(trezor.submitWord("abandon"));
  // Follows the word directly, without waiting for the next question, so the cancellation falls
  // between two of them.
  await store.dispatch(trezor.cancelCurrentOperation());
  await recovering;
  expect(state()).toMatchObject({ performingRecoverDevice: false, waitingForWord: false, openCalls: 0 });

  const unplugged = store.dispatch(trezor.recoverDevice());
  await eventually(() => expect(state().waitingForWord).toBe(true));
  await bridge.device.change({ isPluggedIn: false });
  await unplugged;
  // The callback must be gone too, or a word entered later would answer a call that has ended.
  expect(state()).toMatchObject({ waitingForWord: false, wordCallBack: undefined });

  await bridge.device.change({ isPluggedIn: true });
  await eventually(() => expect(state().device).toBeTruthy());
  // The unplugged recovery left the device without a seed, so it's set up before its PIN is
  // toggled.
  await store.dispatch(trezor.initDevice());
  const again = store.dispatch(trezor.togglePinProtection());
  await eventually(() => expect(state().waitingForPin).toBe(true));
  await bridge.device.change({ isPluggedIn: false });
  await again;
  expect(state()).toMatchObject({ waitingForPin: false, device: undefined, openCalls: 0 });
});

it("updates the firmware in bootloader mode only, and shows the device's error", async () => {
  // The default path doesn't exist. In the first call the mode is refused before the file matters;
  // in the second, in bootloader mode, the same path gives ENOENT.
  const update = (file = "/no/such/file") => store.dispatch(trezor.updateFirmware(file));
  const lastError = () => notices().at(-1)?.[1];
  // Agrees to the confirmation that updateFirmware asks for before it reads the path.
  answerConfirmations(main, true);
  await connect();
  await update();
  expect(lastError()).toEqual({ originalError: "device must be in bootloader mode" });

  await bridge.device.change({ isInBootloader: true });
  await eventually(() => expect(state().device).toBe("bootloader"));
  await update();
  expect(lastError()).toEqual({ originalError: expect.stringContaining("ENOENT") });
  // Now the file can be read, so the refusal comes from the device itself, and the device stays
  // selected in bootloader mode.
  await update(bridge.writeFile("TRZ, but no firmware"));
  expect(lastError()).toEqual({ originalError: "The Trezor says: Invalid firmware header" });
  expect(state()).toMatchObject({ device: "bootloader", performingUpdate: false });

  await update(bridge.writeFile(makeFirmware({ model: "T", version: [2, 8, 0] })));
  expect(notices().at(-1)).toEqual(["trezor.updateFirmware.success", undefined]);
  // After the restart the device is selected under its own hexadecimal id, no longer as
  // "bootloader".
  await eventually(() => expect(state().device).toMatch(/^[0-9A-F]+$/));
});

it.each([
  { model: "1", version: [1, 8, 3], error: "Trezor Model One needs to run on firmware >= 1.9.0. Found 1.8.3" },
  { model: "T", version: [2, 2, 9], error: "Trezor Model T needs to run on firmware >= 2.3.0. Found 2.2.9" },
] as const)("makes no wallet from a device with too old firmware: model $model", async ({ error, ...old }) => {
  // The rest of the row, without the error, describes the device. The version is copied because
  // "as const" makes the row's array readonly.
  await connect({ ...old, version: [...old.version] });
  // Unlike the management commands, this one passes its failure on to the caller besides showing
  // it in a notice.
  await expect(store.dispatch(trezor.getWalletCreationMasterPubKey())).rejects.toThrow(error);
  expect(notices().at(-1)).toEqual(["trezor.getWalletCreationMasterPubKey.failed", { originalError: error }]);
});
