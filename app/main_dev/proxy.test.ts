/*
 * Writes a proxy type and location into the global configuration, runs `setupProxy` on a fake
 * session, and compares both the settings that the session got and the outcome.
 */
import { afterAll, expect, it, vi } from "vitest";
import { getGlobalCfg } from "#app/config/index.ts";
import { PROXY_LOCATION, PROXY_TYPE } from "#app/constants/config.ts";
import { createTestHome } from "#test/mainProcess/testHome.ts";
import { setupProxy } from "./proxy.ts";

const { remove } = createTestHome();
afterAll(remove);

/**
 * The settings without a usable proxy: only http is led nowhere, and https connects directly. A
 * case with `proxyRules` replaces that rule entirely.
 */
const direct = { pacScript: "", proxyRules: "http=http://127.0.0.1:0" };

it.each([
  {
    type: "PROXYTYPE_PAC",
    location: "http://pac.example/p",
    applied: { ...direct, pacScript: "http://pac.example/p" },
  },
  { type: "PROXYTYPE_HTTP", location: "host:8080", applied: { ...direct, proxyRules: "host:8080" } },
  { type: "PROXYTYPE_SOCKS4", location: "host:1080", applied: { ...direct, proxyRules: "socks4://host:1080" } },
  { type: "PROXYTYPE_SOCKS5", location: "host:1080", applied: { ...direct, proxyRules: "socks5://host:1080" } },
  { type: null, location: "host:1080", applied: direct },
  { type: "PROXYTYPE_X", location: "host:1", applied: direct, failure: "Unknown proxy type: PROXYTYPE_X" },
])("a proxy of type $type at $location is applied as $applied", async ({ type, location, applied, failure }) => {
  getGlobalCfg().update((values) => {
    values[PROXY_TYPE] = type;
    values[PROXY_LOCATION] = location;
  });
  const setProxy = vi.fn(async () => {});
  // Success gives undefined, which equals the absent `failure` of most cases; a rejection gives
  // its message. The session must get its settings even then, as the last case shows.
  const result = await setupProxy({ setProxy }).catch((error: Error) => error.message);
  expect(result).toBe(failure);
  expect(setProxy).toHaveBeenCalledWith({ ...applied, proxyBypassRules: "<-loopback>;https://127.0.0.1" });
});
