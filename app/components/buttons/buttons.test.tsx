// @vitest-environment happy-dom
import { cleanup, render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { IntlProvider } from "react-intl";
import { afterEach, expect, it, vi } from "vitest";
import { ThemeProvider } from "#app/du-do/index.ts";
import { eventually } from "#test/eventually.ts";
import {
  CopyToClipboardButton,
  CvUiButton,
  EnableExternalRequestButton,
  HelpLink,
  KeyBlueButton,
  RescanButton,
  RescanCancelButton,
  TextToggle,
  ToggleSwitch,
} from "./index.ts";

/**
 * `vi.mock` is moved above the imports, so its factory can use this function only if `vi.hoisted`
 * creates it just as early.
 */
const openExternalURL = vi.hoisted(() => vi.fn());
vi.mock("#app/bridge.ts", () => ({ wallet: { openExternalURL } }));

const onAddAllowedRequestType = vi.hoisted(() => vi.fn());
// The replaced module has just `useSettings`; a button that uses another hook from it would fail
// here.
vi.mock("#app/hooks/index.ts", () => ({ useSettings: () => ({ onAddAllowedRequestType }) }));

// Without the unmounting, queries of the next test would also find the buttons of this one.
afterEach(() => {
  cleanup();
  openExternalURL.mockReset();
});

/**
 * Supplies the theme and the translations that the buttons rely on. The user is set up before
 * rendering, which also puts a clipboard stub in place.
 */
const draw = (element: React.ReactNode) => {
  const user = userEvent.setup();
  render(
    <ThemeProvider themes={{ light: { "accent-blue": "blue" } }} defaultThemeName="light">
      <IntlProvider locale="en">{element}</IntlProvider>
    </ThemeProvider>,
  );
  return user;
};

// Each case is a function, so that the test can hand in its own spy as the click handler.
it.each([
  { name: "a styled button", button: (onClick: () => void) => <KeyBlueButton disabled onClick={onClick} /> },
  {
    name: "a secondary one",
    button: (onClick: () => void) => <CvUiButton kind="secondary" disabled onClick={onClick} />,
  },
  { name: "one that is busy", button: (onClick: () => void) => <CvUiButton loading onClick={onClick} /> },
])("$name ignores clicks while it is disabled", async ({ button }) => {
  const onClick = vi.fn();
  const user = draw(button(onClick));
  await user.click(screen.getByRole("button"));
  expect(onClick).not.toHaveBeenCalled();
});

it("shows that a text was copied until the pointer leaves, and nothing if copying failed", async () => {
  const user = draw(<CopyToClipboardButton textToCopy="an address" />);
  // The text is in the document all the time, so its class has to tell whether it is shown.
  const isTold = () => !screen.getByText("Copied").className.includes("hidden");
  const button = screen.getByRole("button", { name: "Copy" });
  // Has to follow `draw`, because setting up the user replaces the clipboard. Only the first write
  // is rejected; the second one succeeds.
  const write = vi.spyOn(navigator.clipboard, "writeText").mockRejectedValueOnce(new Error("not in front"));
  await user.click(button);
  expect(isTold()).toBe(false);
  await user.click(button);
  expect([isTold(), write.mock.lastCall]).toEqual([true, ["an address"]]);
  await user.unhover(button);
  expect(isTold()).toBe(false);
});

it("a rescan can be either started or cancelled", async () => {
  const rescanAttempt = vi.fn();
  const rescanCancel = vi.fn();
  const both = (rescanRequest: unknown) => (
    <>
      <RescanButton rescanRequest={rescanRequest} rescanAttempt={rescanAttempt} />
      <RescanCancelButton rescanRequest={rescanRequest} rescanCancel={rescanCancel} />
    </>
  );
  // Unmounts at the end, since a second rendering beside the first would make each button name
  // ambiguous. The name "Rescan" has to match in full, so it doesn't find "Cancel rescan".
  const clickBoth = async (request: unknown) => {
    const user = draw(both(request));
    await user.click(screen.getByRole("button", { name: "Rescan" }));
    await user.click(screen.getByRole("button", { name: "Cancel rescan" }));
    cleanup();
  };
  await clickBoth(null);
  // Without a request, one rescan from height 0 was asked for and no cancelling.
  expect([rescanAttempt.mock.calls, rescanCancel.mock.calls]).toEqual([[[0]], []]);
  await clickBoth({});
  // The rescan's single call is still the one from before. `[[]]` means that cancelling was called
  // once, without arguments.
  expect([rescanAttempt.mock.calls, rescanCancel.mock.calls]).toEqual([[[0]], [[]]]);
});

it("a text toggle reacts only on its inactive side, and on neither when no side is active", async () => {
  const toggleAction = vi.fn();
  const sides = { leftText: "Mine", rightText: "All", toggleAction };
  const user = draw(<TextToggle {...sides} activeButton="left" />);
  // Starting on the left, "Mine" does nothing, "All" reports "right", the second "All" does
  // nothing and "Mine" reports "left".
  for (const name of ["Mine", "All", "All", "Mine"]) await user.click(screen.getByText(name));
  expect(toggleAction.mock.calls).toEqual([["right"], ["left"]]);
  cleanup();
  const other = draw(<TextToggle {...sides} />);
  await other.click(screen.getByText("Mine"));
  // Still the two calls from above: the click without an active side added none.
  expect(toggleAction).toHaveBeenCalledTimes(2);
});

// The first case is enabled as well as disabled, and shows that the reason for being disabled
// wins.
it.each([
  { state: { enabled: true, disabled: true }, name: "Not now" },
  { state: { enabled: true }, name: "Turn off" },
  { state: {}, name: "Turn on" },
])("a switch that is $state has the name: $name", async ({ state, name }) => {
  const user = draw(<ToggleSwitch {...state} disabledText="Not now" enabledText="Turn off" notEnabledText="Turn on" />);
  const toggle = screen.getByRole("switch", { name });
  // The switch has its name before the tooltip exists, so the name can't depend on hovering.
  expect(screen.queryByRole("tooltip")).toBeNull();
  await user.hover(toggle);
  expect(screen.getByRole("tooltip").textContent).toBe(name);
});

it("a help link calls its handler, or opens its address if there is none", async () => {
  const onClick = vi.fn();
  const user = draw(
    <>
      <HelpLink icon="docs" title="Inside" href="https://one.example" onClick={onClick} />
      <HelpLink icon="forum" title="Outside" href="https://two.example" />
    </>,
  );
  await user.click(screen.getByText("Inside"));
  await user.click(screen.getByText("Outside"));
  // The first link has an address too, yet only its handler runs.
  expect([onClick.mock.calls.length, openExternalURL.mock.calls]).toEqual([1, [["https://two.example"]]]);
});

it("continues only once a kind of request is allowed", async () => {
  // The promise below replaces this with its `resolve` at once, so the test decides when
  // permission is given.
  let allow = (_: boolean) => {};
  onAddAllowedRequestType.mockReturnValue(
    new Promise((resolve) => {
      allow = resolve;
    }),
  );
  const onClick = vi.fn();
  const user = draw(
    <EnableExternalRequestButton requestType="EXTERNALREQUEST_CIVARA" onClick={onClick}>
      Allow
    </EnableExternalRequestButton>,
  );
  await user.click(screen.getByText("Allow"));
  // The permission was asked for, but while the answer is pending the click isn't passed on.
  expect([onAddAllowedRequestType.mock.calls, onClick.mock.calls]).toEqual([[["EXTERNALREQUEST_CIVARA"]], []]);
  allow(true);
  // The handler runs after the promise has resolved, not within `allow`, so the test has to wait.
  await eventually(() => expect(onClick).toHaveBeenCalledOnce());
});
