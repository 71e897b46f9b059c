// @vitest-environment happy-dom
import { act, cleanup, screen } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { drawPage } from "#test/page/draw.tsx";
import type { testState } from "#test/page/testState.ts";
import { TrezorModals } from "./TrezorModals.tsx";

// Vitest hoists this call above the imports, so the components already load with the test bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
// Unmounts the drawn page; otherwise the next test's queries would also find the old dialog.
afterEach(cleanup);

/**
 * Derived from the parameter of `testState`, so the tests can set just the fields that it accepts.
 */
type Trezor = NonNullable<Parameters<typeof testState>[0]>["trezor"];

/**
 * The given fields come last and win over the defaults, which lets a case pass `enabled: false`.
 */
const draw = (trezor: Trezor) =>
  drawPage(<TrezorModals />, { state: { trezor: { enabled: true, deviceLabel: "Savings", ...trezor } } });

/**
 * Undefined when no dialog is open. `queryByRole` throws if it finds two, so this also checks that
 * prompts do not pile up.
 */
const title = () => screen.queryByRole("dialog")?.querySelector("h2")?.textContent;
const button = (name: string) => screen.getByRole<HTMLButtonElement>("button", { name });

/**
 * All prompts requested at once, so that the order of the checks in `TrezorModals` decides which
 * one is shown.
 */
const pending = {
  waitingForPin: true,
  waitingForPassPhrase: true,
  walletCreationMasterPubkeyAttempt: true,
  performingRecoverDevice: true,
  waitingForWord: true,
  confirmingTogglePassphrase: true,
};

// Each row leaves out the prompts that would win over the expected one. In the fifth row a
// recovery without a requested word shows nothing and still holds back the toggle confirmation.
it.each([
  { state: pending, shown: "Enter PIN" },
  { state: { ...pending, waitingForPin: false }, shown: "Type Wallet Creation PassPhrase" },
  { state: { waitingForPassPhrase: true, performingRecoverDevice: true }, shown: "Enter Trezor Passphrase" },
  { state: { performingRecoverDevice: true, waitingForWord: true }, shown: "Type the requested word" },
  { state: { performingRecoverDevice: true, confirmingTogglePassphrase: true }, shown: undefined },
  { state: { confirmingTogglePassphrase: true }, shown: "disabled Trezor Passphrase" },
  { state: { ...pending, enabled: false }, shown: undefined },
])("shows one prompt at a time: $shown", ({ state, shown }) => {
  draw(state);
  expect(title()).toBe(shown);
});

it("sends the positions of the PIN's digits to the device, not the digits themselves", async () => {
  const pinCallBack = vi.fn();
  const { user, store } = draw({ waitingForPin: true, pinCallBack });
  // The nine pad buttons look alike, so they are picked by their index in reading order.
  const pad = screen.getAllByText("•");
  await user.click(pad[0]!);
  await user.click(button("Clear PIN"));
  // Indexes 0, 2 and 8 stand for the places "7", "9" and "3", giving "793". The click before the
  // clearing must leave no trace in it.
  for (const at of [0, 2, 8]) await user.click(pad[at]!);
  await user.click(button("Continue"));
  expect(pinCallBack).toHaveBeenCalledExactlyOnceWith(false, "793");
  expect(title()).toBeUndefined();
  // The entry must not remain in the store after it was sent.
  expect(JSON.stringify(store.getState().trezor)).not.toContain("793");
});

it("accepts the passphrase of a new wallet only when it was typed twice", async () => {
  const passPhraseCallBack = vi.fn();
  const { user } = draw({ waitingForPassPhrase: true, walletCreationMasterPubkeyAttempt: true, passPhraseCallBack });
  await user.type(screen.getByLabelText("Wallet PassPhrase"), "Secret");
  // Differs from "Secret" in case alone, so Enter must show the error instead of submitting.
  await user.type(screen.getByLabelText("Confirm Wallet PassPhrase"), "secret{Enter}");
  expect(screen.getByText("Passphrases are different")).toBeTruthy();
  expect(button("Continue").disabled).toBe(true);
  // Typing hides the message, although the two texts still differ.
  await user.type(screen.getByLabelText("Confirm Wallet PassPhrase"), "!");
  expect(screen.queryByText("Passphrases are different")).toBeNull();
  await user.clear(screen.getByLabelText("Confirm Wallet PassPhrase"));
  await user.type(screen.getByLabelText("Confirm Wallet PassPhrase"), "Secret{Enter}");
  expect(passPhraseCallBack).toHaveBeenCalledExactlyOnceWith(false, "Secret");
});

it("accepts an empty passphrase", async () => {
  const passPhraseCallBack = vi.fn();
  const { user } = draw({ waitingForPassPhrase: true, passPhraseCallBack });
  await user.keyboard("{Enter}");
  expect(passPhraseCallBack).toHaveBeenCalledOnce();
  // Null, undefined and an empty text all count as no passphrase here.
  expect(passPhraseCallBack.mock.lastCall![1] ?? "").toBe("");
});

it("stays open between recovery words, and accepts them by keyboard", async () => {
  const wordCallBack = vi.fn();
  const { user, store } = draw({ performingRecoverDevice: true, waitingForWord: true, wordCallBack });
  // Typed in upper case to show that the search ignores case.
  await user.keyboard("ABS");
  expect((await screen.findAllByRole("option")).map(({ textContent }) => textContent)).toEqual([
    "absent",
    "absorb",
    "abstract",
    "absurd",
  ]);
  // Picks the second option, "absorb". This Enter only fills in the word; the next one sends it.
  await user.keyboard("{ArrowDown}{Enter}");
  expect(wordCallBack).not.toHaveBeenCalled();
  await user.keyboard("{Enter}");
  expect(wordCallBack).toHaveBeenCalledExactlyOnceWith(false, "absorb");
  expect(screen.getByText("loading...")).toBeTruthy();
  // The device asks for the next word. `void` keeps `act` from receiving a return value that it
  // might treat as a promise.
  act(() => void store.dispatch({ type: "TRZ_WORD_REQUESTED", wordCallBack }));
  await user.keyboard("zoo");
  expect(await screen.findByRole("option", { name: "zoo" })).toBeTruthy();
  act(() => void store.dispatch({ type: "TRZ_RECOVERDEVICE_SUCCESS" }));
  expect(title()).toBeUndefined();
});

it("closes when the user cancels, and tells the device", async () => {
  const pinCallBack = vi.fn();
  const { user } = draw({ waitingForPin: true, pinCallBack });
  await user.keyboard("{Escape}");
  // A cancellation puts its reason in the first argument, where a successful entry passes false.
  expect(pinCallBack).toHaveBeenCalledExactlyOnceWith("cancelled");
  expect(title()).toBeUndefined();
});
