/**
 * Replaces the page's bridge in tests that run its commands without a window:
 *
 *     vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
 *
 * Its objects pass every call on to the bridge that the current test has set.
 */
import type { Bridge } from "#app/wallet/surface.ts";

let current: Partial<Bridge> = {};

/** Members that work in every test. */
const defaults: Record<string, unknown> = {
  "wallet.log": () => {},
  "wallet.holdOpen": () => {},
  "fs.confirmPath": async () => {},
  // read whenever accounts are locked
  "wallet.getVSPTrackedTickets": async () => [],
};

export const putBridge = (bridge: { [Name in keyof Bridge]?: Partial<Bridge[Name]> }): void => {
  current = bridge as Partial<Bridge>;
};

const leadingTo = <Name extends keyof Bridge>(name: Name): Bridge[Name] =>
  new Proxy({} as Bridge[Name], {
    get: (_target, member) => {
      const found =
        (current[name] as Record<PropertyKey, unknown> | undefined)?.[member] ?? defaults[`${name}.${String(member)}`];
      if (found === undefined) throw new Error(`the test's bridge has no ${name}.${String(member)}`);
      return found;
    },
  });

export const wallet = leadingTo("wallet");
export const walletCrypto = leadingTo("walletCrypto");
export const fs = leadingTo("fs");
export const dex = leadingTo("dex");
export const ln = leadingTo("ln");
export const civara = leadingTo("civara");
export const trezord = leadingTo("trezord");

/** A configuration in memory: `values` contains the stored ones. */
export const memoryConfig = (values: Record<string, unknown> = {}) => ({
  values,
  get: <Value>(key: string, fallback?: Value) => (key in values ? values[key] : fallback) as Value,
  set: (key: string, value: unknown) => {
    values[key] = value;
  },
  setAll: (changes: Record<string, unknown>) => {
    Object.assign(values, changes);
  },
  delete: (key: string) => {
    delete values[key];
  },
});
