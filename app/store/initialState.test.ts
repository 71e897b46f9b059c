/*
 * Checks what a new store holds right after its creation. A helper builds the initial state from a
 * faked bridge, passes it through the real `configureStore` and returns the resulting state. The
 * tests vary the configuration, the command line or the custom texts and compare the settings and
 * locales that come out.
 */
import { expect, it } from "vitest";
import type { CliOptions } from "#app/constants/channels.ts";
import { type GlobalConfig, INITIAL_VALUES } from "#app/constants/config.ts";
import { memoryConfig } from "#test/page/bridge.ts";
import { configureStore, createPageHistory, initialState } from "./index.ts";

const startedWith = ({
  configured = {},
  given = {},
  messages,
}: {
  configured?: Partial<GlobalConfig>;
  given?: Partial<CliOptions>;
  messages?: Record<string, string>;
}) => {
  const state = initialState({
    // Later spreads win: a test's `configured` replaces the defaults and could also replace the
    // German locale.
    getGlobalCfg: () => memoryConfig({ ...INITIAL_VALUES, locale: "de", ...configured }),
    getCLIOptions: () => ({ rpcPresent: false, ...given }),
    getCustomTranslationMessages: () => messages,
    getHeightSynced: () => undefined,
  });
  return configureStore(state, createPageHistory()).getState();
};

// In the row without peers, `[]` is truthy, so the empty list from the command line replaces the
// stored `["a"]` and still counts as given.
it.each<[string, Parameters<typeof startedWith>[0], object]>([
  ["an option of the command line", { given: { spvMode: true } }, { spvMode: true, spvModeFromCli: true }],
  ["the configuration", { configured: { spv_mode: true } }, { spvMode: true, spvModeFromCli: false }],
  [
    "no peers",
    { configured: { spv_connect: ["a"] }, given: { spvConnect: [] } },
    { spvConnect: [], spvConnectFromCli: true },
  ],
  ["the test network", { given: { network: "testnet" } }, { network: "testnet", networkFromCli: true }],
])("takes the settings from %s", (_, start, expected) => {
  const { currentSettings, tempSettings } = startedWith(start).settings;
  expect(currentSettings).toMatchObject(expected);
  // Both fields must start as the very same object, hence `toBe`.
  expect(tempSettings).toBe(currentSettings);
});

it("replaces only the current language with the user's own texts", () => {
  const { locales } = startedWith({ messages: { greeting: "Moin" } });
  expect(locales.find(({ key }) => key === "de")?.messages).toEqual({ greeting: "Moin" });
  expect(locales.filter(({ messages }) => "greeting" in messages)).toHaveLength(1);
});
