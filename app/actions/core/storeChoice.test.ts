/*
 * Opens a fake wallet whose settings file refuses every write, then dispatches choices of the
 * user. A choice that could not be stored must leave the state as it was and add one notice with
 * the error. The last test covers two commands for which a failed write must not get in the user's
 * way.
 */
import { expect, it, vi } from "vitest";
import { hiddenAccounts } from "#app/selectors/index.ts";
import type { State, Step } from "#app/store/index.ts";
import { memoryConfig } from "#test/page/bridge.ts";
import { openFakeWallet, testAccount } from "#test/page/fakeWallet.ts";
import { hideAccount } from "../accounts/balances.ts";
import { toggleAllowSendFromUnmixed } from "../privacy/accountMixer.ts";
import { saveAutoBuyerSettings, setRememberedVspHost } from "../staking/ticketSettings.ts";
import { acceptStakingWarning, setLastCivaraAccessTime } from "../wallet/walletLoader.ts";

// Vitest moves this call above the imports, so the actions imported above already get the test
// bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

const openOnFullDisk = () => {
  const config = memoryConfig();
  // Only writing fails. Reading still works, because opening the wallet may need its settings.
  config.set = () => {
    throw new Error("no space left on device");
  };
  return openFakeWallet({ getWalletCfg: () => config }, { grpc: { balances: [testAccount(0)] } }).store;
};

const notices = (state: State) => state.snackbar.messages.map(({ values }) => String(values?.originalError));

it.each<{ choice: string; command: Step; value: (state: State) => unknown }>([
  { choice: "hidden account", command: hideAccount(0), value: hiddenAccounts },
  {
    choice: "permission to send from the unmixed account",
    command: toggleAllowSendFromUnmixed(),
    value: ({ walletLoader }) => walletLoader.allowSendFromUnmixed,
  },
  {
    choice: "remembered VSP",
    command: setRememberedVspHost({ host: "vsp.org" }),
    value: ({ vsp }) => vsp.rememberedVspHost,
  },
  {
    choice: "setting of the auto-buyer",
    command: saveAutoBuyerSettings({ atomValue: 5 }, { name: "default" }, 2),
    value: ({ vsp }) => vsp.balanceToMaintain,
  },
])("a $choice that can't be stored is not shown as chosen, but its error is", ({ command, value }) => {
  const store = openOnFullDisk();
  // The starting value is taken from the store, not written into the table, so a row stays right
  // if a default changes. It is compared by content, since a selector may build a new list on each
  // call.
  const before = value(store.getState());
  store.dispatch(command);
  expect(value(store.getState())).toEqual(before);
  expect(notices(store.getState())).toEqual(["Error: no space left on device"]);
});

it("a full disk keeps nobody from staking or from leaving the proposals", () => {
  const store = openOnFullDisk();
  store.dispatch(acceptStakingWarning());
  // Here the state does change although nothing was stored: the warning goes away, and the error
  // still appears as a notice.
  expect(store.getState().walletLoader.showStakingWarning).toBe(false);
  expect(notices(store.getState())).toHaveLength(1);
  expect(() => store.dispatch(setLastCivaraAccessTime())).not.toThrow();
});
