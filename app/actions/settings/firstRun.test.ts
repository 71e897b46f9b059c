import { expect, it, vi } from "vitest";
import { STANDARD_EXTERNAL_REQUESTS } from "#app/constants/quelmont.ts";
import { configureStore, createPageHistory, push, type Step } from "#app/store/index.ts";
import { memoryConfig, putBridge } from "#test/page/bridge.ts";
import * as firstRun from "./firstRun.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

it.each<{ choice: string; command: Step<unknown>; stores: object; leadsTo: string }>([
  {
    choice: "a language",
    command: firstRun.selectLanguage({ language: "de" }),
    stores: { locale: "de", set_language: false },
    leadsTo: "/getstarted",
  },
  {
    choice: "the standard privacy",
    command: firstRun.setupStandardPrivacy(),
    stores: { allowed_external_requests: STANDARD_EXTERNAL_REQUESTS, show_privacy: false },
    leadsTo: "/before",
  },
  {
    choice: "no outside requests",
    command: firstRun.setupDisabledPrivacy(),
    stores: { allowed_external_requests: [], show_privacy: false },
    leadsTo: "/before",
  },
  {
    choice: "SPV, which starts nothing anew",
    command: firstRun.toggleSpv(true),
    stores: { spv_mode: true, show_spvchoice: false },
    leadsTo: "/before",
  },
])("stores $choice and opens $leadsTo", async ({ command, stores, leadsTo }) => {
  const config = memoryConfig({ proxy_type: null, proxy_location: null });
  putBridge({ wallet: { getGlobalCfg: () => config, reloadAllowedExternalRequests: async () => true } });
  const store = configureStore({}, createPageHistory("/before"));
  store.dispatch(push("/choice"));
  await store.dispatch(command);
  expect(config.values).toMatchObject(stores);
  expect(store.getState().router.location.pathname).toBe(leadsTo);
});
