/** A wallet's life from the launch of the page on, against the local network's wallet daemon. */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createHome, type Home, launch } from "#test/page/application.ts";
import { closeWalletRequest } from "./WalletLoaderActions.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

/**
 * Assigned anew before each test, so that no wallet is left over from another one.
 */
let home: Home;
beforeEach(async () => {
  vi.spyOn(console, "error").mockReturnValue();
  home = await createHome();
});
afterEach(() => home.remove());

it("creates a wallet, closes it and opens it again, each step shown by the chart", async () => {
  const page = launch(home);
  await page.create("first");
  await page.openWallet();
  // The second preStart belongs to the new wallet: once created, it goes through the start again
  // before its daemon is started and synchronised.
  expect(page.states.join(" ")).toBe(
    "preStart choosingWallet preCreateWallet creatingWallet preStart startingWallet syncingRPC settingUpWallet",
  );
  expect(page.store.getState().walletLoader.synced).toBe(true);
  await page.store.dispatch(closeWalletRequest());
  expect(page.history.location.pathname).toBe("/getstarted/initial");

  // The second launch gets a new page on the same home, so the wallet must be found again from
  // what the first one left there. Its states therefore go from the choice straight to the start,
  // without those of the creation.
  const again = launch(home);
  await again.choose("first");
  await again.openWallet();
  expect(again.states.join(" ")).toBe("preStart choosingWallet startingWallet syncingRPC settingUpWallet");
}, 20_000);
