/*
 * Runs the choices of the first start against a configuration in memory and a real store with a
 * page history. Each choice is tried twice over: once with a working configuration, and once with
 * one that refuses to write at first. The stored values and the current path together show whether
 * the step counts as done.
 */
import { expect, it, vi } from "vitest";
import { STANDARD_EXTERNAL_REQUESTS } from "#app/constants/quelmont.ts";
import { configureStore, createPageHistory, push, type Step } from "#app/store/index.ts";
import { memoryConfig, putBridge } from "#test/page/bridge.ts";
import * as firstRun from "./firstRun.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

type Choice = { choice: string; command: Step<unknown>; stores: object; leadsTo: string };

/**
 * The commands are built once and dispatched in both tests, so they must not keep anything from an
 * earlier run.
 */
const choices: Choice[] = [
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
];

const launch = (config: ReturnType<typeof memoryConfig>) => {
  putBridge({ wallet: { getGlobalCfg: () => config, reloadAllowedExternalRequests: async () => true } });
  const store = configureStore({}, createPageHistory("/before"));
  // Puts a page behind the current one: choices that end with `goBack` land on "/before", while
  // the language opens a page of its own.
  store.dispatch(push("/choice"));
  return store;
};

it.each(choices)("stores $choice and opens $leadsTo", async ({ command, stores, leadsTo }) => {
  const config = memoryConfig({ proxy_type: null, proxy_location: null });
  const store = launch(config);
  await store.dispatch(command);
  expect(config.values).toMatchObject(stores);
  expect(store.getState().router.location.pathname).toBe(leadsTo);
});

it.each(choices)("shows why $choice could not be stored, and lets the user try again", async ({ command, leadsTo }) => {
  const config = memoryConfig({ proxy_type: null, proxy_location: null });
  const { setAll } = config;
  // Replaces the method on the same object that the bridge hands out, so it can be put back later
  // without a new store.
  config.setAll = () => {
    throw new Error("no space left on device");
  };
  const store = launch(config);
  await store.dispatch(command);
  // The page changes only after the answer was stored.
  expect(store.getState().router.location.pathname).toBe("/choice");
  const { messages } = store.getState().snackbar;
  // Exactly one notice: where a choice writes twice, the first failure prevents the second write.
  expect(messages.map(({ values }) => String(values?.originalError))).toEqual(["Error: no space left on device"]);
  config.setAll = setAll;
  await store.dispatch(command);
  expect(store.getState().router.location.pathname).toBe(leadsTo);
});
