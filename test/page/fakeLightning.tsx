/** Renders the Lightning page of a wallet with a fake node. */
import type { Bridge } from "#app/bridge.ts";
import { LNPage } from "#app/components/views/LNPage/index.ts";
import type { State } from "#app/store/index.ts";
import { putBridge } from "./bridge.ts";
import { drawPage } from "./draw.tsx";
import { openFakeWallet, testAccount } from "./fakeWallet.ts";

export const openLightning = (
  path: string,
  { ln = {}, answers = {} }: { ln?: Partial<State["ln"]>; answers?: Partial<Bridge["ln"]> } = {},
) => {
  // The values of `ln` are spread after the defaults, so a test can also open the page with
  // `active: false`.
  const page = openFakeWallet(
    { getWalletPath: () => "/wallet", getVavaRpcCredentials: () => undefined as never },
    {
      ln: { active: true, client: "node", ...ln },
      grpc: { balances: [testAccount(0, "default"), testAccount(1, "other")] },
    },
  );
  // `putBridge` replaces the whole bridge instead of merging, so the wallet's answers that
  // `openFakeWallet` has set must be passed again beside those for `ln`.
  putBridge({ wallet: page.answers, ln: answers });
  // The fake wallet starts at "/wallet", so the route changes before the first rendering.
  page.history.push(path);
  return drawPage(<LNPage />, page);
};
