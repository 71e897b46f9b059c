// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { ATOMS, TAV } from "#app/constants/quelmont.ts";
import { drawPage } from "#test/page/draw.tsx";
import { EyeFilterMenu } from "./EyeFilterMenu.tsx";
import { EyeFilterMenuWithSlider } from "./EyeFilterMenuWithSlider.tsx";

// The bridge is replaced by an empty wallet, so a test that called one of its methods would fail.
vi.mock("#app/bridge.ts", () => ({ wallet: {} }));

// The amount range reports through a debounce, so the tests advance the clock themselves.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  // Unmounting flushes a pending report, so it comes before the real timers return: the timer was
  // set on the fake clock.
  cleanup();
  vi.useRealTimers();
});

const options = [
  { key: "sent", value: 1, label: "Sent" },
  { key: "received", value: 2, label: "Received" },
];

const open = () => fireEvent.click(screen.getByRole("button", { name: "EyeFilterMenu" }));

it("marks the current choice, reports a new one and closes", () => {
  const onChange = vi.fn();
  drawPage(<EyeFilterMenu options={options} selected={["sent"]} onChange={onChange} />);
  open();
  expect(screen.getAllByRole("button", { pressed: true }).map(({ textContent }) => textContent)).toEqual(["Sent"]);
  fireEvent.click(screen.getByRole("button", { name: "Received" }));
  expect(onChange.mock.calls).toEqual([[{ value: 2, key: "received" }]]);
  // The choice has closed the menu, so this click opens it again for the second way of closing it,
  // a press outside.
  open();
  fireEvent.mouseDown(document.body);
  expect(screen.queryByRole("button", { name: "Sent" })).toBeNull();
});

it("the arrow keys move within the open menu, and the focus returns to its button", () => {
  drawPage(<EyeFilterMenu options={options} />);
  // Sends the key to the focused element and names the element that has the focus afterwards. The
  // menu's button contains no text, so its aria label stands in.
  const press = (key: string) => {
    fireEvent.keyDown(document.activeElement!, { key });
    return document.activeElement!.textContent || document.activeElement!.getAttribute("aria-label");
  };
  screen.getByRole("button", { name: "EyeFilterMenu" }).focus();
  open();
  const keys = ["ArrowUp", "ArrowUp", "ArrowUp", "ArrowDown", "Escape"];
  // The order is menu button, Sent, Received. Up from the menu button wraps to Received, two more
  // steps up lead back to the button, down leads to Sent, and Escape returns to the button.
  expect(keys.map(press)).toEqual(["Received", "Sent", "EyeFilterMenu", "Sent", "EyeFilterMenu"]);
  open();
  press("ArrowDown");
  fireEvent.click(document.activeElement!);
  expect(document.activeElement).toBe(screen.getByRole("button", { name: "EyeFilterMenu" }));
});

const unitDivisor = 100_000_000;
/**
 * Draws the menu with its slider, already open; the given properties override the defaults.
 */
const range = (props: object) => {
  const onChangeSlider = vi.fn();
  drawPage(
    <EyeFilterMenuWithSlider
      options={options}
      unitDivisor={unitDivisor}
      currencyDisplay={TAV}
      onChangeSlider={onChangeSlider}
      {...props}
    />,
  );
  open();
  return onChangeSlider;
};

// Limits are given in atoms. In TAV they are divided by the unit, so 250 * 100,000,000 shows as
// 250; in atoms they stay as they are. Without an upper limit, the end of the range is shown with
// a plus.
it.each([
  { props: {}, shown: "0 TAV - 100+ TAV" },
  { props: { minFilterValue: 2 * unitDivisor, maxFilterValue: 250 * unitDivisor }, shown: "2 TAV - 250 TAV" },
  { props: { maxFilterValue: 250 * unitDivisor, currencyDisplay: ATOMS }, shown: "0 atoms - 25000000000 atoms" },
])("with the limits $props the range shows $shown", ({ props, shown }) => {
  range(props);
  expect(screen.getByText(shown)).toBeTruthy();
});

it("reports a moved handle half a second after its last move, and at once when the menu closes", () => {
  const onChangeSlider = range({});
  const [lower] = screen.getAllByRole("slider");
  const move = (value: number) => fireEvent.change(lower!, { target: { value } });
  // Each move restarts the pause, so only the last of the three values is reported.
  for (const value of [5, 10, 20]) move(value);
  act(() => void vi.advanceTimersByTime(499));
  expect(onChangeSlider).not.toHaveBeenCalled();
  act(() => void vi.advanceTimersByTime(1));
  expect(onChangeSlider.mock.calls).toEqual([[20, "min"]]);
  move(30);
  // The menu is open, so this click closes it. The range is unmounted and reports 30 without any
  // advance of the clock.
  open();
  expect(onChangeSlider.mock.lastCall).toEqual([30, "min"]);
});

it("reports no limit when the upper handle returns to the end of the range", () => {
  const onChangeSlider = range({});
  const upper = screen.getAllByRole("slider")[1]!;
  // 98 is below the end of the range and counts as a limit; 100 is the end itself and is reported
  // as 0.
  for (const value of [98, 100]) {
    fireEvent.change(upper, { target: { value } });
    act(() => void vi.advanceTimersByTime(500));
  }
  expect(onChangeSlider.mock.calls).toEqual([
    [98, "max"],
    [0, "max"],
  ]);
});

it("reports both handles when they are moved one shortly after the other", () => {
  const onChangeSlider = range({});
  // The index selects the handle: 0 is the lower one, 1 the upper one. Moving the upper handle
  // flushes the pending 5, which the debounce would otherwise replace with 80.
  for (const [handle, value] of [5, 80].entries())
    fireEvent.change(screen.getAllByRole("slider")[handle]!, { target: { value } });
  act(() => void vi.advanceTimersByTime(500));
  expect(onChangeSlider.mock.calls).toEqual([
    [5, "min"],
    [80, "max"],
  ]);
});

it("ignores a limit beyond the other one", () => {
  range({});
  fireEvent.click(screen.getByRole("button", { name: "Edit the range" }));
  const lower = screen.getByLabelText<HTMLInputElement>("Slider min:");
  // 120 is above the upper end of 100, and the empty text parses to NaN, for which the comparison
  // is false. Both leave the range unchanged; 30 passes.
  for (const value of ["120", "", "30"]) fireEvent.change(lower, { target: { value } });
  expect(lower.value).toBe("30");
});
