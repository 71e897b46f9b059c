// @vitest-environment happy-dom
import { act, cleanup, render } from "@testing-library/react";
import { IntlProvider } from "react-intl";
import { afterEach, expect, it } from "vitest";
import { ATOMS, TAV } from "#app/constants/quelmont.ts";
import { StoreProvider } from "#app/store/react.ts";
import { testState } from "#test/page/testState.ts";
import { Balance, type BalanceProps } from "./index.ts";

afterEach(cleanup);

/**
 * Replaces the one setting and keeps the others of the test state, which the selectors may read.
 */
const stateIn = (currencyDisplay: typeof TAV | typeof ATOMS) => {
  const { currentSettings } = testState().settings;
  return testState({ settings: { currentSettings: { ...currentSettings, currencyDisplay } } });
};

/**
 * Draws a balance with a minimal store of its own. The result reads the texts of the drawn parts,
 * and show switches the unit while the component stays mounted.
 */
const draw = (
  props: BalanceProps,
  { unit = TAV, locale = "en" }: { unit?: typeof TAV | typeof ATOMS; locale?: string } = {},
) => {
  let state = stateIn(unit);
  const listeners = new Set<() => void>();
  const store = {
    getState: () => state,
    subscribe: (listener: () => void) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
  const { container } = render(
    <StoreProvider store={store as never}>
      <IntlProvider locale={locale}>
        <Balance {...props} />
      </IntlProvider>
    </StoreProvider>,
  );
  const show = (next: typeof TAV | typeof ATOMS) =>
    act(() => {
      // The new state must be in place before the listeners run, because they read it through
      // getState.
      state = stateIn(next);
      for (const listener of listeners) listener();
    });
  // The children are read anew at each call, so parts also reflects a later change of the unit.
  return { parts: () => Array.from(container.firstElementChild!.children, (part) => part.textContent), show };
};

// For "123456780" the coins are 1.23456780: "1.23" is large, and "456780" loses its trailing zero.
// At most three zeros are removed, so a whole coin keeps "000". For -1 the large part is a
// negative zero, which keeps its sign as "-0.00", while -0.4 is cut to a plain zero first.
it.each([
  { amount: undefined, large: "0.00", small: "000 " },
  { amount: "no number", large: "0.00", small: "000 " },
  { amount: 1, large: "0.00", small: "000001 " },
  { amount: 100_000_000, large: "1.00", small: "000 " },
  { amount: "123456780", large: "1.23", small: "45678 " },
  { amount: -123_456_789, large: "-1.23", small: "456789 " },
  { amount: -1, large: "-0.00", small: "000001 " },
  { amount: -0, large: "0.00", small: "000 " },
  { amount: -0.4, large: "0.00", small: "000 " },
  { amount: 2_099_999_999_999_999, large: "20,999,999.99", small: "999999 " },
])("$amount atoms are shown as $large, followed by a smaller $small", ({ amount, large, small }) => {
  expect(draw({ amount }).parts()).toEqual([large, small, "TAV"]);
});

it("formats numbers for the language, and hides optional parts", () => {
  expect(draw({ amount: 123_456_000_000, noSmallAmount: true, hideCurrency: true }, { locale: "de" }).parts()).toEqual([
    "1.234,56",
  ]);
});

it("updates at once when the unit changes", () => {
  // The fraction shows the difference between the units: atoms are rounded to 123,456,789, whereas
  // the coins are cut to 123,456,788 atoms before they are split.
  const { parts, show } = draw({ amount: 123_456_788.7 });
  show(ATOMS);
  expect(parts()).toEqual(["123,456,789", " atoms"]);
  show(TAV);
  expect(parts()).toEqual(["1.23", "456788 ", "TAV"]);
});
