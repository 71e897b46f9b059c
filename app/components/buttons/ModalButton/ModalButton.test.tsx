// @vitest-environment happy-dom
import { cleanup, fireEvent, screen } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { AddAccountModal } from "#app/components/modals/AddAccountModal/AddAccountModal.tsx";
import { drawPage } from "#test/page/draw.tsx";
import { PassphraseModalButton, RemoveWalletButton } from "./modalButtons.ts";

vi.mock("#app/bridge.ts", () => ({ wallet: {} }));

// Removes the dialog too, so that the next test finds only its own.
afterEach(cleanup);

/**
 * Stands for a validator whose request fails; the rejection must keep the dialog closed.
 */
const failing = async () => {
  throw new Error("no answer");
};

// A missing `isValid` lets the dialog open, while false and null refuse it. If there is a
// validator, only its answer counts: undefined opens the dialog despite `isValid: false`, and
// false keeps it closed despite `isValid: true`.
it.each([
  { permission: {}, isOpen: true },
  { permission: { isValid: false }, isOpen: false },
  { permission: { isValid: null }, isOpen: false },
  { permission: { isValid: false, onValidate: () => undefined }, isOpen: true },
  { permission: { isValid: true, onValidate: async () => false }, isOpen: false },
  { permission: { onValidate: failing }, isOpen: false },
  { permission: { isDisabled: true }, isOpen: false },
])("with $permission, a click opens the dialog: $isOpen", async ({ permission, isOpen }) => {
  const onShow = vi.fn();
  const { user } = drawPage(<RemoveWalletButton buttonLabel="Remove" onShow={onShow} {...permission} />);
  await user.click(screen.getByRole("button", { name: "Remove" }));
  // `onShow` has to agree with the page: one call when the dialog opens, none when it was refused.
  expect([screen.queryByRole("dialog") !== null, onShow.mock.calls.length]).toEqual([isOpen, isOpen ? 1 : 0]);
});

it("the second click of a double click on a button doesn't confirm the dialog that the first one has opened", async () => {
  const onSubmit = vi.fn();
  const { user } = drawPage(<RemoveWalletButton buttonLabel="Remove" onSubmit={onSubmit} />);
  await user.click(screen.getByRole("button", { name: "Remove" }));
  const confirm = screen.getByRole("button", { name: "Confirm" });
  // `detail` is the browser's count of successive clicks, so 2 marks the second half of a double
  // click. The dialog ignores it and stays open for the single click that follows.
  fireEvent.click(confirm, { detail: 2 });
  expect(onSubmit).not.toHaveBeenCalled();
  fireEvent.click(confirm, { detail: 1 });
  expect(onSubmit).toHaveBeenCalledOnce();
});

it("the dialog, also a custom one, is closed before the caller's handler runs", async () => {
  const onSubmit = vi.fn((_passphrase: string | null, _name: string) => screen.queryByRole("dialog"));
  const { user } = drawPage(
    <PassphraseModalButton buttonLabel="Add" modalComponent={AddAccountModal} onSubmit={onSubmit} />,
  );
  await user.click(screen.getByRole("button", { name: "Add" }));
  await user.type(screen.getByLabelText("New Account Name"), "Savings");
  // Enter in the passphrase field submits the dialog, without a click on its button.
  await user.type(screen.getByLabelText("Private Passphrase"), "hunter2{Enter}");
  // The handler gets all the arguments of the custom dialog in their order, here the passphrase
  // and then the name.
  expect(onSubmit.mock.calls).toEqual([["hunter2", "Savings"]]);
  expect(screen.queryByRole("dialog")).toBeNull();
});
