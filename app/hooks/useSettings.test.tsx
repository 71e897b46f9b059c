// @vitest-environment happy-dom
import { act, cleanup, renderHook } from "@testing-library/react";
import type { ReactNode } from "react";
import { afterEach, expect, it, vi } from "vitest";
import { EXTERNALREQUEST_STAKEPOOL_LISTING } from "#app/constants/quelmont.ts";
import { slices } from "#app/reducers/index.ts";
import type { SettingsRecord } from "#app/reducers/settings.ts";
import { configureStore, createPageHistory } from "#app/store/index.ts";
import { StoreProvider } from "#app/store/react.ts";
import { testState } from "#test/page/testState.ts";
import { useGapLimit } from "./useGapLimit.ts";
import { useSettings } from "./useSettings.ts";

/**
 * Hoisted because `vi.mock` factories run before the module's ordinary constants exist. Each entry
 * is a command's name followed by its arguments.
 */
const done = vi.hoisted(() => [] as unknown[][]);
/**
 * Builds a mocked module whose thunks record their calls. They return what `push` returns, the new
 * length and so at least 1, which `onSaveSettings` takes as a successful save.
 */
const commands = vi.hoisted(() => (...names: string[]) => {
  const command =
    (name: string) =>
    (...args: unknown[]) =>
    () =>
      done.push([name, ...args]);
  return Object.fromEntries(names.map((name) => [name, command(name)]));
});
vi.mock("#app/actions/SettingsActions.ts", () => commands("saveSettings"));
vi.mock("#app/actions/VSPActions.ts", () => commands("discoverAvailableVSPs"));
vi.mock("#app/actions/WalletLoaderActions.ts", () => commands("closeWalletRequest"));

afterEach(() => {
  cleanup();
  // Emptied in place, since the mocked commands hold this very array.
  done.length = 0;
});

/**
 * Saved and temporary settings start out equal. Callers must read `current` anew after each `act`,
 * because a rerender replaces it.
 */
const shown = <Result,>(hook: () => Result, changes: Partial<SettingsRecord>) => {
  const settings = { ...slices.settings.initial.currentSettings, ...changes };
  const store = configureStore(
    testState({ settings: { currentSettings: settings, tempSettings: settings } }),
    createPageHistory(),
  );
  return renderHook(hook, {
    wrapper: ({ children }: { children: ReactNode }) => <StoreProvider store={store}>{children}</StoreProvider>,
  }).result;
};

// The empty string is falsy, "many" becomes NaN, which fails the comparison with the maximum, and
// 1001 exceeds it.
it.each([
  { typed: "30", isValid: true },
  { typed: "", isValid: false },
  { typed: "many", isValid: false },
  { typed: "1001", isValid: false },
])("discovers used addresses only with a gap limit that others would try, too: '$typed'", ({ typed, isValid }) => {
  const hook = shown(() => useGapLimit((gapLimit) => done.push(["discover", gapLimit])), { gapLimit: 20 });
  act(() => hook.current.showDiscoverModal());
  act(() => hook.current.setGapLimit(typed));
  expect(hook.current.isValid).toBe(isValid);

  // A valid limit is passed on as typed, a string, and closes the dialog; a refused one leaves it
  // open with the typed value.
  act(() => hook.current.onDiscoverUsage());
  expect(done).toEqual(isValid ? [["discover", typed]] : []);
  expect(hook.current.isDiscoverModalVisible).toBe(!isValid);

  act(() => hook.current.hideDiscoverModal());
  expect(hook.current.gapLimit).toBe(20);
});

it.each([
  { allowedExternalRequests: [EXTERNALREQUEST_STAKEPOOL_LISTING], commands: ["saveSettings", "discoverAvailableVSPs"] },
  { allowedExternalRequests: [], commands: ["saveSettings"] },
])("saving with $allowedExternalRequests allowed runs $commands", async ({ allowedExternalRequests, commands }) => {
  const hook = shown(useSettings, { allowedExternalRequests });
  // The listing thunk is dispatched before the promise resolves, so awaiting the save is enough to
  // see both commands.
  await hook.current.onSaveSettings(hook.current.tempSettings);
  expect(done.map(([name]) => name)).toEqual(commands);
});
