// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen, waitFor } from "@testing-library/react";
import { useState } from "react";
import { afterEach, expect, it, vi } from "vitest";
import { Snackbar } from "#app/components/Snackbar/index.ts";
import { Select } from "#app/du-do/index.ts";
import { modalVisible } from "#app/selectors/index.ts";
import { drawPage } from "#test/page/draw.tsx";
import {
  AddAccountModal,
  AppPassAndPassphraseModal,
  CantCloseModals,
  ChangePassphraseModal,
  PassphraseModal,
  SetNewPassphraseModal,
} from "./index.ts";
import { Modal, ModalTitle } from "./Modal/Modal.tsx";

/**
 * Vitest moves vi.mock above the imports, so a mock that its factory uses must be created by
 * vi.hoisted to exist in time.
 */
const logout = vi.hoisted(() => vi.fn());
vi.mock("#app/bridge.ts", () => ({ wallet: { log: () => {} }, dex: { logout } }));

afterEach(cleanup);

/**
 * A dialog together with the button that opens it. It keeps its own show state, and leaving sets
 * that state before the optional onCancel is told. Another Dialog can be passed as a child to test
 * stacked dialogs.
 */
const Dialog = ({ name, children, onCancel }: { name: string; onCancel?: () => void; children?: React.ReactNode }) => {
  const [show, setShow] = useState(false);
  const leave = () => {
    setShow(false);
    onCancel?.();
  };
  return (
    <>
      <button type="button" onClick={() => setShow(true)}>
        Open {name}
      </button>
      <Modal show={show} onCancelModal={leave}>
        <ModalTitle>{name}</ModalTitle>
        {children}
      </Modal>
    </>
  );
};

/**
 * The full text of every open dialog in document order, including the labels of buttons inside it.
 */
const names = () => screen.queryAllByRole("dialog").map((dialog) => dialog.textContent);

// Each row tries one way to leave an open dialog and says whether it stays open. The mouse rows
// send mouse events directly, because the press, the release and the click count have to be
// controlled separately.
it.each([
  { way: "the escape key", leave: () => fireEvent.keyDown(document.body, { key: "Escape" }), isOpen: false },
  { way: "a click on the side bar", leave: () => fireEvent.mouseUp(screen.getByText("side bar")), isOpen: false },
  {
    way: "a click in the dialog",
    // A release inside the dialog is not a wish to leave it.
    leave: () => fireEvent.mouseUp(screen.getByRole("heading", { name: "Question" })),
    isOpen: true,
  },
  {
    way: "a text marked with the mouse beyond the dialog's edge",
    // The press begins inside and the release lands outside, as when text is selected with a
    // sweeping movement. Judging by the release alone would close the dialog and lose the user's
    // entries.
    leave: () => {
      fireEvent.mouseDown(screen.getByRole("heading", { name: "Question" }));
      fireEvent.mouseUp(document.body);
    },
    isOpen: true,
  },
  {
    way: "the second click of the double click that opened it",
    // The first click has already opened the dialog, so the second release hits the opening
    // button, which is now outside. The detail of 2 is the click count that tells it from a new
    // single click.
    leave: () => fireEvent.mouseUp(screen.getByText("Open Question"), { detail: 2 }),
    isOpen: true,
  },
  { way: "a click on a notice", leave: () => fireEvent.mouseUp(screen.getByText("a notice")), isOpen: true },
])("after $way the dialog is open: $isOpen", async ({ leave, isOpen }) => {
  // The notice is put into the initial state, so that the snackbar shows it next to the dialog and
  // outside of it.
  const { user, store } = drawPage(
    <>
      <aside>side bar</aside>
      <Dialog name="Question" />
      <Snackbar />
    </>,
    { state: { snackbar: { messages: [{ type: "Success", message: { id: "test", defaultMessage: "a notice" } }] } } },
  );
  await user.click(screen.getByRole("button", { name: "Open Question" }));
  // Proves that the dialog really was open; otherwise the rows that expect a closed dialog could
  // pass without testing anything.
  expect(modalVisible(store.getState())).toBe(true);
  leave();
  // The document and the store's flag are compared together, since a flag that differs from what
  // is drawn would leave the page blocked or unblocked wrongly.
  expect([screen.queryByRole("dialog") !== null, modalVisible(store.getState())]).toEqual([isOpen, isOpen]);
});

it("choosing from a menu, or closing it with Escape, keeps the dialog open", async () => {
  const accounts = [{ label: "Savings" }, { label: "Mixed" }];
  const { user } = drawPage(
    <Dialog name="Question">
      <Select aria-label="Account" options={accounts} />
    </Dialog>,
  );
  await user.click(screen.getByRole("button", { name: "Open Question" }));
  await user.click(screen.getByRole("combobox", { name: "Account" }));
  await user.click(screen.getByText("Mixed"));
  // The choice closed the menu, so it is opened again to give the escape key something to close.
  await user.click(screen.getByRole("combobox", { name: "Account" }));
  // This first escape belongs to the menu. The dialog must ignore it and react to the next one,
  // when no menu is open.
  await user.keyboard("{Escape}");
  expect(screen.getByRole("dialog")).toBeTruthy();
  await user.keyboard("{Escape}");
  expect(screen.queryByRole("dialog")).toBeNull();
});

it("with two open dialogs, only the upper one closes, and the focus is restored", async () => {
  const { user, store } = drawPage(
    <Dialog name="Lower">
      <Dialog name="Upper" />
    </Dialog>,
  );
  await user.click(screen.getByRole("button", { name: "Open Lower" }));
  await user.click(screen.getByRole("button", { name: "Open Upper" }));
  // The upper dialog's text is missing from the lower one's, although it is its child in React: it
  // is drawn outside the lower dialog's element.
  expect(names()).toEqual(["LowerOpen Upper", "Upper"]);
  await user.keyboard("{Escape}");
  expect(names()).toEqual(["LowerOpen Upper"]);
  // the page below stays blocked
  expect(modalVisible(store.getState())).toBe(true);
  // The focus returns to the button in the lower dialog that opened the upper one. It may move a
  // little after the closing, hence the waiting.
  await waitFor(() => expect(document.activeElement?.textContent).toBe("Open Upper"));
});

/**
 * Goes from idle to asking, busy and done. "Yes" closes the dialog and disables Start in the same
 * update, so the button that should get the focus back cannot take it until "Done" is pressed.
 */
const Busy = () => {
  const [state, setState] = useState("idle");
  return (
    <>
      <button type="button" disabled={state === "busy"} onClick={() => setState("asking")}>
        Start
      </button>
      <Modal show={state === "asking"}>
        <button type="button" onClick={() => setState("busy")}>
          Yes
        </button>
      </Modal>
      <button type="button" onClick={() => setState("done")}>
        Done
      </button>
    </>
  );
};

it("a button that was disabled while its dialog's action ran is focused again", async () => {
  const { user } = drawPage(<Busy />);
  await user.click(screen.getByRole("button", { name: "Start" }));
  await user.click(screen.getByRole("button", { name: "Yes" }));
  // Lets timers that are already due run, so the next check sees the state after an early attempt
  // to restore the focus.
  await new Promise((resolve) => setTimeout(resolve));
  expect(document.activeElement).toBe(document.body);
  // A bare click event does not move the focus. With user.click the focus would go to "Done" and
  // hide what is tested.
  fireEvent.click(screen.getByRole("button", { name: "Done" }));
  await waitFor(() => expect(document.activeElement?.textContent).toBe("Start"));
});

/**
 * Throws if no field or more than one field has this label, so using it also checks that the field
 * is there.
 */
const passphraseField = () => screen.getByLabelText<HTMLInputElement>("Private Passphrase");

it("passes the passphrase on once and forgets it, also when the handler fails", async () => {
  // The handler's error arrives at the window as an error event; preventDefault marks it as
  // handled, so that the intended failure is not reported as a failure of the test.
  const onError = vi.fn((event: ErrorEvent) => event.preventDefault());
  window.addEventListener("error", onError);
  const onSubmit = vi.fn(() => {
    throw new Error("no daemon");
  });
  const { user } = drawPage(<PassphraseModal onSubmit={onSubmit} />);
  // With an empty field the enter key must not submit.
  await user.keyboard("{Enter}");
  expect(onSubmit).not.toHaveBeenCalled();
  await user.type(passphraseField(), "hunter2");
  // The handler's error may also come back through this call, so a rejection is ignored here.
  await user.keyboard("{Enter}").catch(() => {});
  // Removed before the checks, so a failed check cannot leave the listener behind for later tests.
  window.removeEventListener("error", onError);
  // Comparing the complete list of calls proves both the argument and that there was exactly one
  // call.
  expect(onSubmit.mock.calls).toEqual([["hunter2"]]);
  expect(passphraseField().value).toBe("");
});

/**
 * Keeps the dialog component mounted and changes nothing but its show property, which is the case
 * in which old entries could survive.
 */
const Owner = () => {
  const [show, setShow] = useState(true);
  return (
    <>
      <button type="button" onClick={() => setShow(!show)}>
        Switch
      </button>
      <AddAccountModal show={show} onSubmit={() => {}} />
    </>
  );
};

it("a dialog is empty when it is opened again", async () => {
  const { user } = drawPage(<Owner />);
  await user.type(passphraseField(), "hunter2");
  await user.type(screen.getByLabelText("New Account Name"), "Savings");
  const button = screen.getByText("Switch");
  // The two clicks close the dialog and open it again.
  fireEvent.click(button);
  fireEvent.click(button);
  expect([passphraseField().value, screen.getByLabelText<HTMLInputElement>("New Account Name").value]).toEqual([
    "",
    "",
  ]);
});

// With one entry the confirmation is untouched: nothing can be submitted yet, but no error is
// shown either. The error appears once a second, different entry exists.
it.each([
  { typed: ["new"], told: null, canGoOn: false },
  { typed: ["new", "other"], told: "Passwords does not match.", canGoOn: false },
  { typed: ["new", "new"], told: null, canGoOn: true },
])("a new passphrase typed as $typed can be submitted: $canGoOn", async ({ typed: [first, second], told, canGoOn }) => {
  const onSubmit = vi.fn();
  // In this state the dialog has a field for the exchange's password, which the test fills in
  // below.
  const dex = { active: true };
  const { user } = drawPage(<ChangePassphraseModal onSubmit={onSubmit} />, {
    state: { dex, walletLoader: { dexAccount: "trading" } },
  });
  await user.type(passphraseField(), "old");
  await user.type(screen.getByLabelText("New Private Passphrase"), first!);
  if (second) await user.type(screen.getByLabelText("Confirm"), second);
  // Without an error element the result is null instead of undefined, so it can be compared with
  // the table.
  expect(document.querySelector(".error")?.textContent ?? null).toBe(told);
  // The enter key in the last field tries to submit in every row, so the rows that expect no call
  // test the dialog's own check.
  await user.type(screen.getByLabelText("DEX App Passsword"), "app{Enter}");
  const change = { newPassphrase: "new", priv: true, dexAppPassword: "app" };
  // The old passphrase is the first argument, and everything that concerns the change follows in
  // one object.
  expect(onSubmit.mock.calls).toEqual(canGoOn ? [["old", change]] : []);
});

it("accepts a new passphrase only if both entries are identical", async () => {
  const onSubmit = vi.fn();
  const { user } = drawPage(<SetNewPassphraseModal onSubmit={onSubmit} />);
  const [first, second] = [screen.getByLabelText("New Passphrase"), screen.getByLabelText("Confirm")];
  const submit = screen.getByRole<HTMLButtonElement>("button", { name: "Continue" });
  // The space at the end is deliberate. "Abc " and "Abc" count as different, so entries are
  // compared without trimming.
  await user.type(first, "Abc ");
  await user.type(second, "Abc");
  expect(submit.disabled).toBe(true);
  // Adds the missing space, which makes the entries equal. The enter key in the confirmation field
  // still does not submit, unlike in the first field further down.
  await user.type(second, " {Enter}");
  expect(submit.disabled).toBe(false);
  expect(onSubmit).not.toHaveBeenCalled();
  await user.type(first, "{Enter}");
  // The space is still there in the submitted passphrase.
  expect(onSubmit.mock.calls).toEqual([["Abc "]]);
});

it("submits the wallet's passphrase and the exchange's password together", async () => {
  const onSubmit = vi.fn();
  const { user } = drawPage(<AppPassAndPassphraseModal onSubmit={onSubmit} />);
  const exchange = screen.getByLabelText("DEX Passphrase");
  // The enter key in either field must not submit this dialog, not even when both are filled; the
  // button has to be pressed.
  await user.type(passphraseField(), "wallet{Enter}");
  // Typing a character and deleting it leaves the field edited but empty, which is what brings up
  // the message.
  await user.type(exchange, "x{Backspace}");
  expect(screen.getByText("Fill all fields.")).toBeTruthy();
  await user.type(exchange, "exchange{Enter}");
  expect(screen.queryByText("Fill all fields.")).toBeNull();
  expect(onSubmit).not.toHaveBeenCalled();
  await user.click(screen.getByRole("button", { name: "Continue" }));
  expect(onSubmit.mock.calls).toEqual([["wallet", { appPassphrase: "exchange" }]]);
});

/**
 * Parts of the store's state, each a reason against closing. The rows below combine them to test
 * which reason is shown first.
 */
const mixing = { grpc: { accountMixerRunning: true } };
const refused = { dex: { openOrder: true, loggedIn: true } };

// When several reasons apply, one title is shown. The ticket buyer comes before the mixer, and
// both the mixer and a running purchase come before the exchange's open orders. Without a reason
// the caller's own title is used.
it.each([
  { state: { ...mixing, vsp: { ticketAutoBuyerRunning: true } }, title: "Auto Ticket Buyer Still Running" },
  { state: { ...refused, ...mixing }, title: "Account mixer is running" },
  { state: { ...refused, control: { purchaseTicketsRequestAttempt: true } }, title: "Purchasing Tickets" },
  { state: refused, title: "DEX Open Orders" },
  { state: {}, title: "Close it?" },
])("before a wallet closes: $title", ({ state, title }) => {
  drawPage(<CantCloseModals show modalTitle="Close it?" modalContent="Are you sure" />, { state });
  // Comparing ids checks two things at once: the heading with this title exists, and it is the one
  // that names the dialog for assistive technology.
  expect(screen.getByRole("dialog").getAttribute("aria-labelledby")).toBe(
    screen.getByRole("heading", { name: title }).id,
  );
});

it("after the exchange's refusal, the user can try again", async () => {
  const { user, store } = drawPage(<CantCloseModals show modalContent="Are you sure" />, { state: refused });
  await user.click(screen.getByRole("button", { name: "Go back" }));
  // Going back clears the refusal in the store. The dialog stays open and falls back to the
  // caller's question, from which closing can be tried again.
  expect(store.getState().dex.openOrder).toBe(false);
  expect(screen.getByText("Are you sure")).toBeTruthy();
});

it("a refusal whose reason no longer applies does not reappear with the next one", () => {
  // No show property is passed, so here the dialog is opened by the store's action alone.
  const { store } = drawPage(<CantCloseModals />, { state: mixing });
  // The void keeps act from receiving the result of dispatch, since act treats a returned promise
  // as asynchronous work.
  act(() => void store.dispatch({ type: "SHOW_CANTCLOSE_MODAL" }));
  expect(screen.getByRole("dialog")).toBeTruthy();
  act(() => void store.dispatch({ type: "STOPMIXER_SUCCESS" }));
  expect(screen.queryByRole("dialog")).toBeNull();
  // The reason applies again, but nobody asked to close the wallet. If the end of the first reason
  // had merely hidden the dialog, it would come back here.
  act(() => void store.dispatch({ type: "RUNACCOUNTMIXER_SUCCESS" } as never));
  expect(screen.queryByRole("dialog")).toBeNull();
});
