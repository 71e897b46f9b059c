/**
 * The page's core on the local network, without a window: the store, the start-up chart, the real bridge, and real wallet
 * daemons. The main process answers from its own modules, save that it runs the daemons in the test's process.
 */
import { join } from "node:path";
import { vi } from "vitest";
import { createActor, type SnapshotFrom } from "xstate";
import { getGlobalCfg, initGlobalCfg } from "#app/config/index.ts";
import type { CliOptions, DaemonRpcCredentials, SelectedWallet } from "#app/constants/channels.ts";
import type { GlobalConfig } from "#app/constants/config.ts";
import { createWallet, getAvailableWallets, removeWallet } from "#app/main_dev/ipc.ts";
import { type GetStartedEvent, getStartedMachine } from "#app/stateMachines/getStartedMachine.ts";
import { startSteps } from "#app/stateMachines/startSteps.tsx";
import { configureStore, createPageHistory, initialState } from "#app/store/index.ts";
import { answerConfirmations, startBridge, useTemporaryHome } from "#app/wallet/testBridge.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { putBridge } from "./bridge.ts";
import { runWalletDaemons } from "./walletDaemons.ts";

/** A home with a chain of its own, where the application can be launched again and again. */
export const createHome = async (settings: Partial<GlobalConfig> = {}) => {
  const restoreHome = useTemporaryHome();
  const directory = join(process.env.HOME!, "simnet");
  const control = await controlNetwork({ directory });
  await control.change({ blockSeconds: 0 });
  initGlobalCfg();
  const config = getGlobalCfg();
  for (const [key, value] of Object.entries({ network: "testnet", spv_mode: true, ...settings })) {
    config.set(key as keyof GlobalConfig, value as never);
  }
  const daemons = runWalletDaemons(directory);

  return {
    control,
    daemons,
    remove: async () => {
      await daemons.stopped();
      control.leave();
      restoreHome();
    },
  };
};

export type Home = Awaited<ReturnType<typeof createHome>>;

/** A full node as the main process answers for it. */
export type Node = {
  credentials: DaemonRpcCredentials;
  answers: Record<string, unknown>;
};

/** Launches the page. `answers` takes the place of what the main process would say. */
export const launch = (
  { daemons }: Home,
  { cli = {}, answers = {} }: { cli?: Partial<CliOptions>; answers?: Record<string, unknown> } = {},
) => {
  let selected: SelectedWallet | null = null;
  let previous: SelectedWallet | null | undefined;
  let isWatchingOnly: boolean | undefined;
  const bridge = startBridge({
    "get-cli-options": { rpcPresent: false, ...cli },
    "get-available-wallets": getAvailableWallets,
    "create-wallet": (name: string, testnet: boolean) => createWallet(testnet, name),
    "remove-wallet": async (name: string, testnet: boolean) => {
      await daemons.stopped();
      return removeWallet(testnet, name);
    },
    "start-wallet": daemons.start,
    "stop-wallet": daemons.stop,
    "get-tavwallet-grpc-cert-key": daemons.identity,
    "get-selected-wallet": () => selected,
    "set-selected-wallet": (wallet: SelectedWallet | null) => {
      selected = wallet;
      return true;
    },
    "get-previous-wallet": () => previous,
    "set-previous-wallet": (wallet: SelectedWallet | null) => {
      previous = wallet;
      return true;
    },
    "get-is-watching-only": () => isWatchingOnly,
    "set-is-watching-only": (is: boolean) => {
      isWatchingOnly = is;
      return true;
    },
    "reload-allowed-external-request": true,
    "set-height-synced": true,
    "stop-daemon": true,
    "clean-privacy-logs": new Uint8Array(),
    ...answers,
  });
  putBridge(bridge);
  const confirmations = answerConfirmations(bridge, true);

  const history = createPageHistory("/getstarted/initial");
  const store = configureStore(initialState(bridge.wallet), history);
  let held: GetStartedEvent | undefined;
  const page = {
    holdNextState: (event?: GetStartedEvent) => {
      held = event;
    },
    showNavLinks: () => {},
  };
  const chart = createActor(getStartedMachine.provide({ actions: startSteps(store.dispatch, page) }));
  const states: string[] = [];
  chart.subscribe(({ value }) => {
    const state = typeof value === "object" ? Object.values(value)[0]! : value;
    if (states.at(-1) !== state) states.push(state);
  });
  chart.start();

  const state = () => states.at(-1);
  return {
    ...bridge,
    store,
    chart,
    history,
    confirmations,
    /** Every state that the chart has been in, in order. */
    states,
    context: (): SnapshotFrom<typeof getStartedMachine>["context"] => chart.getSnapshot().context,
    reaches: (wanted: string, timeout = 10_000) =>
      vi.waitFor(
        () => {
          if (state() !== wanted) throw new Error(`the chart stays in ${states.join(" → ")}`);
        },
        { timeout, interval: 5 },
      ),
    /** Opens the wallet that has synchronised, as the user does. */
    openWallet: async () => {
      await vi.waitFor(
        () => {
          if (!held) throw new Error(`no wallet waits to be opened in ${states.join(" → ")}`);
        },
        { timeout: 10_000, interval: 5 },
      );
      chart.send(held!);
    },
    isWaiting: () => held !== undefined,
  };
};

export type Launched = ReturnType<typeof launch>;
