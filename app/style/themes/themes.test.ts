/*
 * Tests the two finished themes as plain data, without a browser. Each theme is merged from the
 * kit's defaults and the page's own values; one test then looks for references to variables
 * without a value, the other measures the contrast of listed text and background pairs. Both
 * collect the offenders and compare them with an empty list, so a failure names every one at once.
 */
import { expect, it } from "vitest";
import { defaultDarkTheme, defaultLightTheme, type Theme } from "#app/du-do/defaultThemes.ts";
import { darkTheme, icons, lightTheme, sharedTheme } from "./index.ts";

/**
 * The order matters: a later spread replaces equal keys of an earlier one, so the page's values
 * win over the kit's.
 */
const light: Theme = { ...defaultLightTheme, ...sharedTheme, ...lightTheme, ...icons };
const dark: Theme = { ...defaultDarkTheme, ...sharedTheme, ...darkTheme, ...icons };
const themes = [
  { name: "light", theme: light },
  { name: "dark", theme: dark },
];

/**
 * Follows a chain of references to its end: in the light theme tab-text-color leads to
 * sidebar-menu-link and from there to #596D81. A missing key gives an empty text; a circle of
 * references would never end.
 */
const resolved = (theme: Theme, key: string): string => {
  const value = theme[key] ?? "";
  // The anchors accept just a value that is a single reference. A shadow with a reference inside
  // it comes back unchanged.
  const reference = /^var\(--([\w-]+)\)$/.exec(value)?.[1];
  return reference ? resolved(theme, reference) : value;
};

it.each(themes)("every reference in the $name theme has a value", ({ theme }) => {
  // Unlike resolved, this finds references anywhere in a value, such as the one at the end of
  // disabled-box-shadow. An empty value counts as missing.
  const dangling = Object.entries(theme)
    .flatMap(([key, value]) => Array.from(value.matchAll(/var\(--([\w-]+)\)/g), ([, name]) => [key, name as string]))
    .filter(([, name]) => !theme[name as string]);
  expect(dangling).toEqual([]);
});

/** The relative luminance of a colour, from 0 to 1. */
const luminance = (colour: string) => {
  // Doubles each digit of a short colour, so that #fff becomes #ffffff and the slices below fit.
  const long = colour.length === 4 ? colour.replace(/[\da-f]/gi, "$&$&") : colour;
  // Each pair of digits becomes a part from 0 to 1 and is then made linear. A value such as
  // rgba(...) yields NaN, which the defaults of 0 do not replace.
  const [red = 0, green = 0, blue = 0] = [1, 3, 5]
    .map((from) => Number.parseInt(long.slice(from, from + 2), 16) / 255)
    .map((part) => (part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4));
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
};

const contrast = (one: string, other: string) => {
  const [low = 0, high = 0] = [luminance(one), luminance(other)].sort((a, b) => a - b);
  // The ratio runs from 1 for equal colours to 21 for black on white, 1.05 / 0.05.
  return (high + 0.05) / (low + 0.05);
};

/** Text colours and their backgrounds. */
const read: Record<string, string[]> = {
  "background-back-color": [
    "input-color-default",
    "input-placeholder-color",
    "title-text-and-button-background",
    "header-desc-color",
    "settings-desc",
    "cyan-bold",
    "tab-text",
    "tab-text-color",
    "wallet-label",
    "wallet-desc",
    "account-pubkey-text",
    "tx-detail-text",
    "chart-axis-text",
    "modal-text",
    "mixer-settings-disabled",
    "overview-balance-label",
    "purchase-label",
    "text-color",
    "text-secondary-color",
    "text-link-color",
  ],
  "background-container": [
    "input-color-default",
    "header-desc-color",
    "getstarted-menu-color",
    "tutorial-header",
    "wallet-tutorial-text",
    "privacy-balance-label-color",
    "privacy-balance-mixed-label-color",
    "mixer-settings-label",
    "text-secondary-color",
    "text-link-color",
  ],
  "sidebar-color": ["sidebar-menu-link", "tab-text-color-sidebar", "sidebar-bottom-light-text-color"],
  "loader-bg": ["main-dark-blue", "linear-progress-text"],
  "tooltip-container": ["color-white"],
  "back-button-bg": ["back-button-text"],
  "info-modal-button-bg": ["info-modal-button-text"],
  "wallet-close-button-bg": ["wallet-close-button-text"],
  "blue-highlight-background": ["input-color-default"],
  "coinjoin-sum-color": ["coinjoin-sum-text-color"],
  "transaction-account-name-bg": ["account-text"],
  "text-toggle-button-bg": ["text-toggle-button-inactive-text"],
  "text-toggle-button-active-bg": ["text-toggle-button-active-text"],
  "ln-active-tab-bg": ["ln-active-tab-color"],
  "ln-close-channel-button-bg": ["ln-close-channel-button-text"],
};

it.each(themes)("the $name theme has enough contrast", ({ theme }) => {
  // Both sides are resolved first, since luminance reads only hexadecimal digits. The negated
  // comparison also reports NaN, which a plain "less than 4.5" would let pass.
  const faint = Object.entries(read).flatMap(([ground, texts]) =>
    texts
      .map((text) => ({ text, ground, ratio: contrast(resolved(theme, text), resolved(theme, ground)) }))
      .filter(({ ratio }) => !(ratio >= 4.5)),
  );
  expect(faint).toEqual([]);
});
