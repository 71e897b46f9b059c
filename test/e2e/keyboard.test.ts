/** Tests the most used screens by keyboard alone: every control can be reached, and the focus is always visible. */
import { join } from "node:path";
import type { Frame } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { controlNetwork } from "#simnet/control/client.ts";
import { holds, startApplication } from "#test/harness/application.ts";
import { homeWithWallet, openWallet, PASSPHRASE } from "#test/harness/wallet.ts";

const STRANGER = "TsfDLrRkk9ciUuwfp2b8PawwnukYD7yAjGd";

/** Runs in the page. */
const watchFocus = () => {
  // Joins the properties by which a focus can be shown. An outline of style "none" counts as
  // empty, because its colour or width could differ without anything being visible.
  const partLook = (element: Element, part?: string) => {
    const style = getComputedStyle(element, part);
    const outline = style.outlineStyle === "none" ? "" : style.outline;
    return [outline, style.boxShadow, style.border, style.backgroundColor, style.textDecoration].join();
  };
  /** Includes the parent elements, because a focused field is marked by the line under it. */
  const lookOf = (element: Element) => {
    // A running transition would give a value between two looks, so transitions are brought to
    // their end. Other animations are left alone, since `finish` throws on an endless one.
    for (const animation of document.getAnimations()) if (animation instanceof CSSTransition) animation.finish();
    const parents = [element, element.parentElement, element.parentElement?.parentElement];
    const parts = parents.map((at) => at && partLook(at) + partLook(at, "::before") + partLook(at, "::after"));
    return JSON.stringify(parts);
  };
  // Takes the first of these that isn't empty: the aria-label or else the first label, the
  // elements named by aria-labelledby, the element's own text. The last resort is an empty string
  // and never undefined, because a missing name tells the caller that the focus has left the
  // controls.
  const nameOf = (element: Element) => {
    const label = element.getAttribute("aria-label") ?? (element as HTMLInputElement).labels?.[0]?.textContent;
    const titles = element.getAttribute("aria-labelledby")?.split(" ") ?? [];
    const title = titles.map((id) => document.getElementById(id)?.textContent).join(" ");
    return label || title || element.textContent || "";
  };
  // Kept between the calls of `next`: the control that had the focus at the last call, and its
  // look at that time.
  let last: { element: Element; look: string } | undefined;
  return {
    /** The focused element, and whether the previously focused one looks the same without the focus. */
    next: () => {
      // The focus has moved on by now, so the stored look with focus is compared with the present
      // look without it. If an outline has gone, the two differ and the focus was visible; if they
      // are equal, it could not be seen.
      const isUnseen = last !== undefined && lookOf(last.element) === last.look;
      const element = document.hasFocus() ? document.activeElement! : document.body;
      // Cleared before the early return, so the next call doesn't compare a control that was
      // judged already.
      last = undefined;
      // after the last control, the focus leaves the page, or returns to the menu at its beginning
      if (element === document.body || element.closest("aside")) return { isUnseen };
      last = { element, look: lookOf(element) };
      const { top, right, bottom, left, width } = element.getBoundingClientRect();
      // The control has to lie in the window completely. One without any width counts as out of
      // view.
      const isInView = width > 0 && top >= 0 && left >= 0 && bottom <= innerHeight && right <= innerWidth;
      return { isUnseen, name: nameOf(element), isInView };
    },
  };
};

/**
 * The source text of `watchFocus` is sent to the page, so that function must not use anything from
 * outside itself. It is called only the first time, and its result is kept on `globalThis`, so
 * that `last` survives from one call to the next until the page is loaded again.
 */
const focusIn = (page: Frame): Promise<{ isUnseen: boolean; name?: string; isInView?: boolean }> =>
  page.evaluate(`(globalThis.focusWatch ??= (${watchFocus})()).next()`);

const start = async () => {
  const quelmont = await startApplication({ home: await homeWithWallet({ settings: { ui_animations: false } }) });
  const page = await openWallet(quelmont);
  const network = await controlNetwork({ directory: join(quelmont.home, ".quelmont-simnet") });
  onTestFinished(() => network.leave());
  await network.mine(2);
  // Waits until the received coins are listed with a date, because later steps open or spend them.
  await page.getByRole("link", { name: /500\.0.*, 20\d\d/ }).waitFor();
  return { quelmont, page, keyboard: page.page().keyboard };
};

const goTo = async (page: Frame, screen: string, tab?: string) => {
  await page.getByRole("link", { name: screen, exact: true }).click();
  if (tab) await page.getByRole("tab", { name: tab }).click();
};

it("the Tab key reaches every control on every screen, and the focus is visible", async () => {
  const { page, keyboard } = await start();
  /** Presses Tab from the menu's last link to the end of the page. */
  const stops = async () => {
    // The first Tab from here leaves the menu, so the list begins with the first control of the
    // screen.
    await page.getByRole("link", { name: "settings" }).focus();
    const names: string[] = [];
    const faults: string[] = [];
    for (;;) {
      await keyboard.press("Tab");
      const { isUnseen, name, isInView } = await focusIn(page);
      // `isUnseen` is about the control before this one, which is still the last in `names`. It is
      // looked at before the loop can end, so that the last control on the screen is judged too.
      if (isUnseen) faults.push(`the focus on "${names.at(-1)}" can't be seen`);
      // The limit ends the loop if the focus goes round in circles and never leaves the screen.
      if (name === undefined || names.length > 100) break;
      if (!isInView) faults.push(`"${name}" is out of view`);
      names.push(name);
    }
    expect(faults).toEqual([]);
    return names;
  };
  /** Notices are skipped, because they appear and disappear at any time. */
  const inOrder = async (...controls: string[]) =>
    expect((await stops()).filter((name) => controls.includes(name))).toEqual(controls);

  await goTo(page, "Overview");
  await inOrder("Balance");
  await goTo(page, "Accounts");
  // Opens the account's details, whose controls can be reached only then.
  await page.getByRole("button", { name: "Primary Account" }).click();
  await inOrder("Add New", "Information", "Rename Account", "Reveal Pubkey");

  const transactions = "On-chain Transactions";
  await goTo(page, transactions, "Send");
  const modes = ["Send all funds", "Send funds to another account"];
  await inOrder("List UTXOs", "Select account", ...modes, "Amount", "Send to", "Paste", "Add output");
  await goTo(page, transactions, "Receive");
  await inOrder("This address is for", "Accounts", "Requested Amount", "Copy", "QR code", "Generate new address");
  await goTo(page, transactions, "Export");
  await inOrder("Information", "Export Type", "Destination", "Select a path");
  await goTo(page, transactions, "History");
  // The stops are filtered by name and compared as a whole list, so a name given twice has to be
  // met exactly twice.
  await inOrder("EyeFilterMenu", "EyeFilterMenu");
  await page
    .getByRole("tabpanel")
    .getByRole("link", { name: /500\.0/ })
    .press("Enter");
  await page.getByText("I/O Details").waitFor();
  await inOrder("Back", "Copy");

  await goTo(page, "Privacy and Security", "Privacy");
  await inOrder("Create default Accounts");
  // The mixer's controls appear only when its accounts exist, so they are created between the two
  // checks of this tab.
  await page.getByRole("button", { name: "Create default Accounts" }).press("Enter");
  await page.getByLabel("Private Passphrase").fill(PASSPHRASE);
  await keyboard.press("Enter");
  await page.getByText("Mixer is not running").waitFor();
  const spending = ["From:", "Amount:", "Send all funds", "Allow sending from unmixed accounts"];
  await inOrder("Information", "Mixer Settings", ...spending, "Logs");
  await goTo(page, "Privacy and Security", "Security Center");
  await inOrder("Sign Message", "Verify Message", "Information", "Address", "Message", "Address");
});

const tabs = (count: number): string[] => Array(count).fill("Tab");

/** The keys pressed on a control, and the control that has the focus afterwards. "dialog" waits for a dialog. */
const journeys = [
  { place: "Overview", on: "tab Balance", keys: ["ArrowRight"], to: "Tickets" },
  { place: "Accounts", on: "button Add New", keys: ["Enter", "dialog", ...tabs(7), "Escape"], to: "Add New" },
  { place: "Accounts", on: "button Information", keys: ["Enter", "dialog", "Tab", "Enter"], to: "Information" },
  { place: "Accounts", on: "button Primary Account", keys: ["Enter", "Tab", "Enter"], to: "New Account Name:" },
  { place: "Send", on: "button List UTXOs", keys: ["Enter", "dialog", ...tabs(7), "Escape"], to: "List UTXOs" },
  { place: "Send", on: "button Send all funds", keys: ["Enter", "Enter", "Tab"], to: "Send funds to another account" },
  { place: "Send", on: "button Add output", keys: ["Enter", ...tabs(4), "Enter"], to: "Amount" },
  { place: "Receive", on: "button QR code", keys: ["Enter", "dialog", ...tabs(3), "Enter"], to: "QR code" },
  { place: "History", on: "button EyeFilterMenu", keys: ["Enter", "ArrowDown", "Enter"], to: "EyeFilterMenu" },
  { place: "Export", on: "combobox Export Type", keys: ["ArrowDown", "ArrowDown", "Enter", "Tab"], to: "Destination" },
];

it("dialogs, menus and lists restore the focus, and coins can be sent without a mouse", async () => {
  const { quelmont, page, keyboard } = await start();
  // Polls, because the focus moves only after a dialog has closed or a list was rendered. The
  // message tells which journey failed.
  const isFocused = async (name: string, after: string) =>
    expect.poll(async () => (await focusIn(page)).name, { message: after }).toBe(name);

  for (const { place, on, keys, to } of journeys) {
    // The first word is the role and the rest is the name: "button Add New" gives "button" and
    // "Add New".
    const [, role, name] = /^(\w+) (.*)/.exec(on)!;
    // The other places are tabs of the screen "On-chain Transactions", so that name is put before
    // them.
    const isScreen = ["Overview", "Accounts"].includes(place);
    await (isScreen ? goTo(page, place) : goTo(page, "On-chain Transactions", place));
    await page
      .getByRole(role as "button", { name })
      .first()
      .focus();
    for (const key of keys) {
      if (key === "dialog") await page.getByRole("dialog").waitFor();
      else await keyboard.press(key);
    }
    await isFocused(to, `${on}: ${keys.join(" ")}`);
  }

  await goTo(page, "On-chain Transactions", "Send");
  await page.getByLabel("Amount").focus();
  await keyboard.type("1.25");
  await keyboard.press("Tab");
  await keyboard.type(STRANGER);
  // The button is enabled only when the form is complete, and Enter must not come earlier.
  await page.getByRole("button", { name: "Send", exact: true, disabled: false }).waitFor();
  await keyboard.press("Enter");
  await isFocused("Private Passphrase", "Enter in a finished form");
  await keyboard.type(PASSPHRASE);
  await keyboard.press("Enter");
  // The confirmation is a window of its own with its own keyboard. It needs the focus before the
  // keys are pressed.
  const question = await quelmont.question();
  await holds(question, "document.hasFocus()");
  for (const key of ["Tab", "Tab"]) await question.page().keyboard.press(key);
  // Two presses of Tab have to lead to the accept button. Enter waits until the button has the
  // focus and is no longer marked as disabled.
  await holds(question, "document.activeElement.id === 'accept' && document.activeElement.ariaDisabled !== 'true'");
  await question.page().keyboard.press("Enter");
  // After the payment, the focus has to be back in the field from which the form was sent.
  await isFocused("Send to", "the payment");
  await goTo(page, "Overview");
  await page.getByRole("link", { name: /-1\.25/ }).waitFor();
});
