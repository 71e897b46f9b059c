/*
 * Checks which gradients uncoloured wallets receive and how a random one is written, with a fake
 * bridge that records each stored value by wallet name.
 */
import { expect, it, vi } from "vitest";
import type { AvailableWallet } from "#app/constants/channels.ts";
import { preDefinedGradients } from "#app/helpers/displayWalletGradients.ts";
import { configureStore, createPageHistory } from "#app/store/index.ts";
import { memoryConfig, putBridge } from "#test/page/bridge.ts";
import { checkDisplayWalletGradients, generateRandomGradient } from "./walletList.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

const [first, second, third] = preDefinedGradients;

it("gives each wallet colours of its own, starting with the one opened last", async () => {
  // The index serves as `lastAccess`: old 0, new 1, coloured 2. So new must be served before old.
  const wallets = ["old", "new", "coloured"].map(
    (wallet, lastAccess): AvailableWallet => ({ network: "mainnet", wallet, finished: true, lastAccess }),
  );
  wallets[2]!.displayWalletGradient = second;
  const colours: Record<string, unknown> = {};
  const getAvailableWallets = vi.fn(async () => wallets);
  const getWalletCfg = (_testnet: boolean, name: string) => ({
    ...memoryConfig(),
    set: (_key: string, value: unknown) => {
      colours[name] = value;
    },
  });
  putBridge({ wallet: { getAvailableWallets, getPreviousWallet: async () => null, getWalletCfg } });
  const { dispatch } = configureStore({}, createPageHistory());
  await dispatch(checkDisplayWalletGradients(wallets));
  // `second` is in use, so the free gradients begin with `first` and `third`: new takes one, old
  // the next.
  expect(colours).toEqual({ new: first, old: third });
  await dispatch(checkDisplayWalletGradients([wallets[2]!]));
  // With no wallet left to colour, the second call returns before fetching the list again.
  expect(getAvailableWallets).toHaveBeenCalledOnce();
});

it("creates two opposite colours of six digits each", () => {
  // Scaled by 0xffffff this gives 31, just 1f in hexadecimal, so the padding is tested too.
  vi.spyOn(Math, "random").mockReturnValue(0x00001f / 0xffffff);
  expect(generateRandomGradient()).toBe("linear-gradient(#00001f 0%, #ffffe0 100%)");
});
