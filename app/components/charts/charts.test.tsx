// @vitest-environment happy-dom
import { cleanup, render, screen } from "@testing-library/react";
import type { ComponentProps, ReactNode } from "react";
import { IntlProvider } from "react-intl";
import { afterEach, expect, it } from "vitest";
import { ATOMS, type CurrencyDisplay, TAV } from "#app/constants/quelmont.ts";
import { StoreProvider } from "#app/store/react.ts";
import { testState } from "#test/page/testState.ts";
import { ChartLegend } from "./ChartLegend.tsx";
import { BalanceChart } from "./index.ts";
import { VoteTimeTooltip } from "./VoteTimeChart.tsx";

// Unmounts what a test has rendered, so that the queries of the next test cannot find it.
afterEach(cleanup);

/**
 * Renders an element with the two things the charts need around them: a store, here with a chosen
 * currency unit, and English messages. Messages that are not given fall back to their defaults.
 */
const draw = (
  element: ReactNode,
  { unit = TAV, messages = {} }: { unit?: CurrencyDisplay; messages?: object } = {},
) => {
  // The other settings are copied from the test state, so that only the unit differs.
  const { currentSettings } = testState().settings;
  const state = testState({ settings: { currentSettings: { ...currentSettings, currencyDisplay: unit } } });
  // A store that never changes: `subscribe` ignores its listener and returns an empty function for
  // unsubscribing.
  const store = { getState: () => state, subscribe: () => () => {} };
  return render(
    <StoreProvider store={store as never}>
      <IntlProvider locale="en" messages={messages as Record<string, string>}>
        {element}
      </IntlProvider>
    </StoreProvider>,
  ).container;
};

// Guards the rule that a label is never used to find a value.
it("shows every series, whatever its translated name", () => {
  // Both labels are equal and contain a dot, which Recharts would read as a path into the row if a
  // label served as the data key.
  const same = { "charts.keys.locked": "a.b", "charts.keys.available": "a.b" };
  const data = [{ time: new Date(2026, 11, 1), locked: 1, available: 3 }];
  const bars = Array.from(
    draw(<BalanceChart data={data} />, { messages: same }).querySelectorAll(".recharts-bar path"),
  );
  // The bars come in series order, locked first. Amounts of 1 and 3 must give heights in the ratio
  // 1 to 3, whatever the scale of the chart.
  const heights = bars.map((bar) => Number(bar.getAttribute("height")));
  expect(heights).toHaveLength(2);
  expect(heights[1]! / heights[0]!).toBeCloseTo(3);
});

it("has a description for screen readers", () => {
  draw(<BalanceChart data={[]} />);
  expect(screen.getByRole("application", { name: "Locked, Available" })).toBeTruthy();
});

type Payload = ComponentProps<typeof ChartLegend>["payload"];
/**
 * Builds a tooltip payload as Recharts does: every entry carries the whole row under `payload`.
 */
const hovered = (row: object, ...entries: object[]) =>
  entries.map((entry) => ({ ...entry, payload: row })) as unknown as Payload;

// The expected texts have no spaces between the parts, as `textContent` joins the elements
// directly. 0.29 is padded to five decimals, while 97.2789228 keeps its seven.
it.each([
  { unit: TAV, values: [0.29, 97.2789228], text: "DayLocked:0.29000 TAVAvailable:97.2789228 TAV" },
  { unit: ATOMS, values: [29_000_000, 1], text: "DayLocked:29,000,000 atomsAvailable:1 atoms" },
] as const)("tells a day's amounts in $unit", ({ unit, values, text }) => {
  const payload = hovered(
    { legendName: "Day" },
    { name: "Locked", value: values[0] },
    { name: "Available", value: values[1] },
  );
  expect(draw(<ChartLegend payload={payload} />, { unit }).textContent).toBe(text);
});

// Together the rows reach all branches of both plurals: zero, one and other.
it.each([
  { row: { count: 1, name: 0 }, text: "1 ticket voted in the same day of purchase" },
  { row: { count: 3, name: 5 }, text: "3 tickets voted within 5 days of purchase" },
  { row: { count: 0, name: 1 }, text: "zero tickets voted within one day of purchase" },
])("$text", ({ row, text }) => {
  expect(draw(<VoteTimeTooltip payload={hovered(row, {})} />).textContent).toBe(text);
});
