// @vitest-environment happy-dom
import { act, render, screen } from "@testing-library/react";
import { expect, it } from "vitest";
import { changesWithin, ThemeProvider, useTheme } from "./ThemeProvider.tsx";

/**
 * `text` is the same string in both themes but refers to `ink`, so it can need declaring again
 * without differing itself. `size` differs in neither and refers to nothing.
 */
const light = { ground: "white", text: "var(--ink)", ink: "black", size: "1px" };
const dark = { ground: "black", text: "var(--ink)", ink: "white", size: "1px" };

const variable = (element: Element, key: string) => getComputedStyle(element).getPropertyValue(`--${key}`);

/**
 * Its label is the active theme's name, so the test can read the context value and the page's
 * variables separately.
 */
const Switch = () => {
  const { themeName, setThemeName } = useTheme();
  return (
    <button type="button" onClick={() => setThemeName(themeName === "light" ? "dark" : "light")}>
      {themeName}
    </button>
  );
};

// No provider surrounds this one, so its variables come from a style sheet for the root element;
// that is where they are read.
it("switches the whole page between its themes, and back", () => {
  render(
    <ThemeProvider themes={{ light, dark }} defaultThemeName="light">
      <Switch />
    </ThemeProvider>,
  );
  const button = screen.getByRole("button");
  expect([button.textContent, variable(document.documentElement, "ground")]).toEqual(["light", "white"]);
  // `act` flushes the state change and the effect that sets the root's attribute before the next
  // expectation.
  act(() => button.click());
  expect([button.textContent, variable(document.documentElement, "ground")]).toEqual(["dark", "black"]);
  act(() => button.click());
  expect(variable(document.documentElement, "ground")).toBe("white");
});

it.each([
  { change: {}, declared: {} },
  { change: { ground: "red" }, declared: { ground: "red" } },
  // a variable is resolved where it is declared: variables that refer to a changed one must be declared again
  { change: { ink: "blue" }, declared: { ink: "blue", text: "var(--ink)" } },
  // a variable that refers to itself would be invalid
  { change: { ground: "var(--ground)" }, declared: {} },
])("a theme inside another one declares $declared for $change", ({ change, declared }) => {
  // The inner theme is complete, so untouched keys compare equal. For a blue `ink`, the first
  // comparison finds only `ink`, then the search for references adds `text`.
  expect(changesWithin(light, { ...light, ...change })).toEqual(declared);
});
