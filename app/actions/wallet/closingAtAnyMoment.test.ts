/**
 * Opens one wallet after the other with a slow daemon: the second must not show, store or request anything of the
 * first.
 */
import fc from "fast-check";
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import type { State } from "#app/store/index.ts";
import { eventually } from "#test/eventually.ts";
import { createHome, type Home, type Launched, launch, pause } from "#test/page/launch.ts";
import { closeWalletRequest } from "../WalletLoaderActions.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

let home: Home;
beforeAll(async () => {
  home = await createHome();
  await home.control.change({ recording: true });
});
afterAll(() => home.remove());

const CLIENT_KEY = /^[A-Za-z0-9]{32}$/;
const OF_WALLET = [
  "walletLoader",
  "grpc",
  "control",
  "vsp",
  "version",
  "notifications",
  "statistics",
  "dex",
  "ln",
] as const;

/** Everything that the store holds of the open wallet, without values that differ at every opening. */
const stateOfWallet = (state: State) =>
  JSON.stringify(
    OF_WALLET.map((slice) => state[slice]),
    (key, value) => {
      if (CLIENT_KEY.test(value)) return "a service";
      return /port|time|seconds|lastAccess|externalKey|nextAddress/i.test(key) && typeof value !== "boolean"
        ? undefined
        : value;
    },
    1,
  );

const configOf = (name: string) => ({ ...home.configOf(name), lastaccess: undefined });

/** The requests to a wallet's daemon since the log had this length. */
const askedOf = (name: string, since: number) =>
  home.control
    .calls()
    .slice(since)
    .filter(({ instance }) => instance.endsWith(name))
    .map(({ call, request }) => `${call} ${JSON.stringify(request)}`)
    .sort();

/** Opens the wallet "bob", and returns everything observable about it. */
const openBob = async (page: Launched) => {
  const since = home.control.calls().length;
  await page.choose("bob");
  await page.openWallet();
  // waits for the last requests, which are answered after the wallet has opened
  await eventually(() => {
    const state = stateOfWallet(page.store.getState());
    expect(state).toMatch(/getTreasuryPoliciesResponse[\s\S]*getTSpendPoliciesResponse/);
    expect(state).not.toContain('Attempt": true');
  });
  // gives late answers for the other wallet time to arrive
  await pause(150);
  return {
    state: stateOfWallet(page.store.getState()),
    config: configOf("bob"),
    asked: askedOf("bob", since),
    wallets: home.wallets(),
  };
};

it("opens a wallet as if no other had been open before", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  for (const name of ["alice", "bob"]) {
    const page = launch(home);
    await page.create(name);
    await page.openWallet();
    await page.store.dispatch(closeWalletRequest());
  }
  const alone = launch(home);
  const config = alone.wallet.getWalletCfg(true, "alice");
  const ofAlice = { currency_display: "atoms", gaplimit: 77, mixedaccount: 1, remembered_vsp_host: { host: "alice" } };
  for (const [key, value] of Object.entries(ofAlice)) config.set(key, value);
  const expected = await openBob(alone);
  await alone.store.dispatch(closeWalletRequest());
  const aliceBefore = configOf("alice");

  const delayMs = fc.integer({ min: 1, max: 200 });
  const moment = fc.record({
    closeAfterMs: fc.integer({ min: 0, max: 1000 }),
    delays: fc.record({
      Version: delayMs,
      OpenWallet: delayMs,
      SpvSync: delayMs,
      BestBlock: delayMs,
      Accounts: delayMs,
      GetTransactions: delayMs,
      CloseWallet: delayMs,
    }),
    isWaiting: fc.boolean(),
  });
  await fc.assert(
    fc.asyncProperty(moment, async ({ closeAfterMs, delays, isWaiting }) => {
      const page = launch(home);
      for (const [call, delay] of Object.entries(delays)) {
        await home.control.delayNext({ program: "vavidurid", call, instance: "alice" }, delay);
      }
      await page.choose("alice");
      await pause(closeAfterMs);
      const closed = page.store.dispatch(closeWalletRequest());
      if (isWaiting) await closed;
      else page.wallet.setSelectedWallet(null);
      page.show();
      expect(await openBob(page)).toEqual(expected);
      expect(configOf("alice")).toEqual(aliceBefore);
      await page.store.dispatch(closeWalletRequest());
    }),
    { numRuns: 6, endOnFailure: true },
  );
});
