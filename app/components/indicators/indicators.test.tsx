// @vitest-environment happy-dom
import { cleanup, render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { afterEach, expect, it, vi } from "vitest";
import { LinearProgressSmall, ProgressRing, StepIndicator } from "./index.ts";

// Unmounts what a test rendered. A bar left over from the first case below would make getByRole
// find two in the second case and throw.
afterEach(cleanup);

// The width is the value's share of the range, not of the maximum: 15 between 10 and 20 gives (15
// - 10) / (20 - 10), so 50%.
it.each([
  { value: 0.25, min: 0, max: 1, width: "25%" },
  { value: 15, min: 10, max: 20, width: "50%" },
])("$value between $min and $max fills $width of the track", ({ width, ...props }) => {
  render(<LinearProgressSmall {...props} />);
  const bar = screen.getByRole("progressbar").firstElementChild as HTMLElement;
  expect(bar.style.width).toBe(width);
});

// The dash offset is the part of the circle that stays undrawn. With r = 9 the circle is about
// 56.55 long, so 50 percent leaves about 28.27 hidden. The check of r matters, because the length
// here is computed from the same 9.
it.each([0, 50, 100])("a ring at %i percent shows this share of its circle", (progress) => {
  const { container } = render(<ProgressRing radius={13} stroke={2} progress={progress} />);
  const arc = container.querySelector("circle")!;
  const length = 2 * Math.PI * 9;
  const hidden = Number(arc.getAttribute("stroke-dashoffset"));
  expect(arc.getAttribute("r")).toBe("9");
  expect((length - hidden) / length).toBeCloseTo(progress / 100);
});

// Page indexes start at 0: with index 2 current, pages 0 and 1 are checked and page 3 is not. The
// exact call lists also require that the handler gets the index as its only argument.
it("opens any page of a slide show, also the current one", async () => {
  const onGotoPage = vi.fn();
  render(<StepIndicator pageCount={4} currentPageIndex={2} onGotoPage={onGotoPage} />);
  const steps = screen.getAllByRole("button");
  expect(steps.map((step) => step.className)).toEqual(["checked", "checked", "current", "unchecked"].map(containing));
  for (const step of steps) await userEvent.click(step);
  expect(onGotoPage.mock.calls).toEqual([[0], [1], [2], [3]]);
});

/**
 * Compares a part of the class attribute, so further classes on a step don't matter. It can stand
 * below its use, since the tests run after the whole module is evaluated.
 */
const containing = (name: string) => expect.stringContaining(name);
