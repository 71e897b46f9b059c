/** A wallet's life from the launch of the page on, against the local network's wallet daemon. */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createHome, type Home, type Launched, launch } from "#test/page/application.ts";
import { createWallet } from "./DaemonActions.ts";
import { closeWalletRequest, createWalletRequest, generateSeed } from "./WalletLoaderActions.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

let home: Home;
beforeEach(async () => {
  vi.stubGlobal("fetch", async () => {
    throw new Error("no outside service");
  });
  vi.spyOn(console, "error").mockReturnValue();
  home = await createHome();
});
afterEach(() => home.remove());

const PASSPHRASE = "hunter2";

const entry = (wallet: string) => ({
  label: wallet,
  network: "testnet",
  finished: false,
  value: { wallet, isNew: true },
});

/** Creates a wallet from a new seed, as the creation screens do, until it waits to be opened. */
const create = async ({ store, chart, reaches }: Launched, name: string) => {
  await reaches("choosingWallet");
  chart.send({ type: "CREATE_WALLET", isNew: true });
  await store.dispatch(createWallet(entry(name)));
  chart.send({ type: "SHOW_CREATE_WALLET", isNew: true });
  const { seedBytes } = await store.dispatch(generateSeed());
  await store.dispatch(createWalletRequest("", PASSPHRASE, seedBytes, true));
  chart.send({ type: "WALLET_CREATED", passPhrase: PASSPHRASE });
  return seedBytes;
};

it("creates a wallet, closes it and opens it again, each step shown by the chart", async () => {
  const page = launch(home);
  await create(page, "first");
  await page.openWallet();
  expect(page.states.join(" ")).toBe(
    "preStart choosingWallet preCreateWallet creatingWallet preStart startingWallet syncingRPC settingUpWallet",
  );
  expect(page.store.getState().walletLoader.synced).toBe(true);
  await page.store.dispatch(closeWalletRequest());
  expect(page.history.location.pathname).toBe("/getstarted/initial");

  const again = launch(home);
  await again.reaches("choosingWallet");
  const [first] = await again.wallet.getAvailableWallets("testnet");
  const selectedWallet = { ...entry("first"), finished: first!.finished, value: first! };
  again.chart.send({ type: "SUBMIT_CHOOSE_WALLET", selectedWallet });
  await again.openWallet();
  expect(again.states.join(" ")).toBe("preStart choosingWallet startingWallet syncingRPC settingUpWallet");
}, 20_000);
