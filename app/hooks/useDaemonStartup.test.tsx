// @vitest-environment happy-dom
import { act, renderHook } from "@testing-library/react";
import type { ReactNode } from "react";
import { expect, it, vi } from "vitest";
import { configureStore, createPageHistory } from "#app/store/index.ts";
import { StoreProvider } from "#app/store/react.ts";
import { putBridge } from "#test/page/bridge.ts";
import { useDaemonStartup } from "./useDaemonStartup.ts";

// Vitest moves this call above the imports, so the hook's modules already load the test bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

/**
 * Renders the hook with a store of its own. The hook runs inside a mock function, so the number of
 * calls to `drawn` is the number of renders.
 */
const draw = (names?: Parameters<typeof useDaemonStartup>[0]) => {
  const store = configureStore({}, createPageHistory());
  const wrapper = ({ children }: { children: ReactNode }) => <StoreProvider store={store}>{children}</StoreProvider>;
  const drawn = vi.fn(() => useDaemonStartup(names));
  const { result } = renderHook(drawn, { wrapper });
  return { store, result, drawn };
};

it("renders a screen again only for its own values, and keeps the identity of its commands", () => {
  const stored: Record<string, unknown> = {};
  // Writes go to `stored`, where the test can read which settings a command has saved.
  const config = { get: vi.fn(), set: (key: string, value: unknown) => (stored[key] = value), delete: vi.fn() };
  putBridge({ wallet: { getWalletCfg: () => config } });
  const { store, result, drawn } = draw();
  const { setCoinjoinCfg } = result.current;

  // This action changes none of the values that the hook reads, so the count must stay at one. The
  // peer count below is one of them and causes the second render.
  act(() => void store.dispatch({ type: "MODAL_SHOWN" }));
  expect(drawn).toHaveBeenCalledTimes(1);
  act(() => void store.dispatch({ type: "SYNC_PEER_CONNECTED", peerCount: 3 }));
  expect(drawn).toHaveBeenCalledTimes(2);
  expect(result.current.peerCount).toBe(3);
  expect(result.current.setCoinjoinCfg).toBe(setCoinjoinCfg);

  store.dispatch({ type: "WALLETREADY", walletName: "mine", port: "1", hiddenAccounts: [] } as never);
  // The command takes its numbers by position: 2 becomes the mixed account and 3 the change
  // account.
  setCoinjoinCfg(2, 3);
  expect(stored).toMatchObject({ mixedaccount: 2, changeaccount: 3 });
});

it("renders a screen again only for the values that it names", () => {
  const { store, result, drawn } = draw(["synced"]);
  // The peer count changes in the store, but only `synced` is named, so no render may follow.
  act(() => void store.dispatch({ type: "SYNC_PEER_CONNECTED", peerCount: 3 }));
  expect(drawn).toHaveBeenCalledTimes(1);
  act(() => void store.dispatch({ type: "SYNC_SYNCED" }));
  expect(drawn).toHaveBeenCalledTimes(2);
  expect(result.current.synced).toBe(true);
});
