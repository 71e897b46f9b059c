/*
 * Checks the selectors for saved settings, and a few for the route and the version, through the
 * index that the application imports. Two shared states carry most of the tests: one with the
 * initial settings, which stand for the main network, and one with the test network, atoms as the
 * unit and a single allowed service. The links come from a mocked bridge, which must be in place
 * before a selector first asks for the endpoints, as the answer is then kept.
 */
import { expect, it, vi } from "vitest";
import { serviceEndpoints } from "#app/constants/endpoints.ts";
import { ATOMS, EXTERNALREQUEST_DAZORUV, TESTNET } from "#app/constants/quelmont.ts";
import { slices } from "#app/reducers/index.ts";
import type { SettingsRecord } from "#app/reducers/settings.ts";
import { testState } from "#test/page/testState.ts";
import * as selectors from "./index.ts";

// Vitest moves this call above the imports. The factory can still use the imported
// `serviceEndpoints`, because it is called only when a selector asks for the endpoints.
vi.mock("#app/bridge.ts", () => ({ wallet: { getServiceEndpoints: () => serviceEndpoints() } }));

/**
 * Spreads the changes over the initial settings, so that a test names only what differs and all
 * other settings keep a value.
 */
const withSettings = (settings: Partial<SettingsRecord> = {}) =>
  testState({ settings: { currentSettings: { ...slices.settings.initial.currentSettings, ...settings } } });
const mainNet = withSettings();
const testNet = withSettings({
  network: TESTNET,
  currencyDisplay: ATOMS,
  allowedExternalRequests: [EXTERNALREQUEST_DAZORUV],
});

it("links to the explorer of the saved network", () => {
  const { EXPLORER_PAGES_MAINNET, EXPLORER_PAGES_TESTNET, EXPLORER_OUTPUT_PAGES_TESTNET } = serviceEndpoints();
  expect(selectors.txURLBuilder(mainNet)("ab")).toBe(`${EXPLORER_PAGES_MAINNET}/tx/ab`);
  expect(selectors.blockURLBuilder(testNet)("cd")).toBe(`${EXPLORER_PAGES_TESTNET}/block/cd`);
  expect(selectors.txOutURLBuilder(testNet)("ab", 2)).toBe(`${EXPLORER_OUTPUT_PAGES_TESTNET}/tx/ab/out/2`);
  // Compares the two networks with each other rather than with a fixed address.
  expect(selectors.civaraURL(testNet)).not.toBe(selectors.civaraURL(mainNet));
});

it("takes units, parameters and allowed services from the settings", () => {
  // The main state shows coins of 100,000,000 atoms each; the other shows atoms, so its divisor is
  // 1.
  expect([selectors.unitDivisor(mainNet), selectors.unitDivisor(testNet)]).toEqual([100_000_000, 1]);
  expect([selectors.chainParams(mainNet), selectors.chainParams(testNet)]).toMatchObject([
    { TargetTimePerBlock: 300 },
    { TargetTimePerBlock: 120 },
  ]);
  expect([selectors.dazoruvEnabled(mainNet), selectors.dazoruvEnabled(testNet)]).toEqual([false, true]);
  // Allowing one service must not allow another.
  expect(selectors.civaraEnabled(testNet)).toBe(false);
});

it("shows English for a language that does not exist", () => {
  expect(selectors.locale(withSettings({ locale: "de" })).key).toBe("de");
  // No locale has the key "tlh", so the selector falls back to the English one.
  expect(selectors.locale(withSettings({ locale: "tlh" })).key).toBe("en");
});

it("sorts the languages by their own names, without changing the order in the store", () => {
  // Copied before the selector runs; a reference to the same array would also change if the
  // selector sorted in place, and the last check could not fail.
  const before = [...mainNet.locales];
  const names = selectors.sortedLocales(mainNet).map(({ description }) => description);
  expect(names).toEqual([...names].sort((a, b) => a.localeCompare(b)));
  expect(mainNet.locales).toEqual(before);
});

it.each([
  { pathname: "/getstarted/initial", isGetStarted: true },
  { pathname: "/getstarted", isGetStarted: false },
  { pathname: "/home", isGetStarted: false },
])("$pathname belongs to the start screens: $isGetStarted", ({ pathname, isGetStarted }) => {
  // The rest of the location is kept and only the path differs. "/getstarted" without the final
  // slash doesn't count as a start screen.
  const state = testState({ router: { location: { ...mainNet.router.location, pathname } } });
  expect(selectors.isGetStarted(state)).toBe(isGetStarted);
  expect(selectors.showingSidebarMenu(state)).toBe(!isGetStarted);
});

it("shows a default text for an invalid version without a reason", () => {
  // An empty reason gives the default text, while a state without an invalid version gives
  // undefined.
  const invalid = (versionInvalidError?: string) =>
    selectors.versionInvalidError(testState({ version: { versionInvalid: true, versionInvalidError } }));
  expect([invalid(""), invalid("too old"), selectors.versionInvalidError(mainNet)]).toEqual([
    "Unknown Error",
    "too old",
    undefined,
  ]);
});
