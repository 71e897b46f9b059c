/**
 * The page's core on the local network, without a window: the store, the start-up chart, the real bridge, and real wallet
 * daemons. The main process answers from its own modules, save that it runs the daemons in the test's process.
 */
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { vi } from "vitest";
import { createActor, type SnapshotFrom } from "xstate";
import { logError } from "#app/actions/core/errorLog.ts";
import * as commands from "#app/actions/DaemonActions.ts";
import * as loader from "#app/actions/WalletLoaderActions.ts";
import { getGlobalCfg, initGlobalCfg } from "#app/config/index.ts";
import { getWalletPath } from "#app/config/paths.ts";
import type { CliOptions } from "#app/constants/channels.ts";
import type { GlobalConfig, WalletConfig } from "#app/constants/config.ts";
import { createWallet, getAvailableWallets, removeUnfinishedWallet, removeWallet } from "#app/main_dev/ipc.ts";
import { type GetStartedEvent, getStartedMachine } from "#app/stateMachines/getStartedMachine.ts";
import { startSteps } from "#app/stateMachines/startSteps.tsx";
import { configureStore, createPageHistory, initialState } from "#app/store/index.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { answerConfirmations, startBridge, useTemporaryHome } from "#test/bridge/testBridge.ts";
import { eventually } from "#test/eventually.ts";
import { putBridge } from "./bridge.ts";
import { runFullNode } from "./fullNode.ts";
import { runLightningDaemon } from "./lightningDaemon.ts";
import { runWalletDaemons } from "./walletDaemons.ts";

/** In real time, unlike the pauses of the page. */
export { setTimeout as pause } from "node:timers/promises";

/** The page's pauses take a tenth of their time, so that a test need not sit them out. */
const shortenPauses = () => {
  const { setTimeout: wait } = globalThis;
  const shortened = (work: () => void, ms = 0, ...args: []) => wait(work, ms < 200 ? ms : ms / 10, ...args);
  vi.stubGlobal("setTimeout", Object.assign(shortened, wait));
};

/** A home with a chain of its own, where the application can be launched again and again. */
export const createHome = async (settings: Partial<GlobalConfig> = {}) => {
  const restoreHome = useTemporaryHome();
  vi.stubGlobal("fetch", async () => {
    throw new Error("no outside service can be reached");
  });
  shortenPauses();
  const directory = join(process.env.HOME!, "simnet");
  const control = await controlNetwork({ directory });
  await control.change({ blockSeconds: 0 });
  initGlobalCfg();
  const config = getGlobalCfg();
  for (const [key, value] of Object.entries({ network: "testnet", spv_mode: true, ...settings })) {
    config.set(key as keyof GlobalConfig, value as never);
  }
  const daemons = runWalletDaemons(directory);
  const node = runFullNode(directory);
  const lightning = runLightningDaemon(directory);

  const wallets = join(getWalletPath(true, "any"), "..");

  /** What the main process remembers for the page, also when the page is loaded anew. */
  const first = { "selected-wallet": null, "previous-wallet": null, "is-watching-only": false, "height-synced": false };
  const memory = Object.fromEntries(
    Object.entries(first).flatMap(([name, initial]) => {
      let value: unknown = initial;
      const set = (next: unknown) => {
        value = next;
        return true;
      };
      return [
        [`get-${name}`, () => value],
        [`set-${name}`, set],
      ];
    }),
  );

  /** What ends each page that was launched: one that went on would write into the next home, or the real one. */
  const pageEnds: (() => void)[] = [];

  return {
    /** The local network's. */
    directory,
    control,
    pageEnds,
    daemons,
    node,
    lightning,
    memory,
    settings: config,
    /** The directories of all wallets. */
    wallets: () => readdirSync(wallets),
    /** What the wallet's own file says. */
    configOf: (name: string): Partial<WalletConfig> =>
      JSON.parse(readFileSync(join(wallets, name, "config.json"), "utf8")),
    remove: async () => {
      for (const end of pageEnds.splice(0)) end();
      await Promise.all([lightning.stop(), daemons.stopped(), node.stop()]);
      control.leave();
      vi.unstubAllGlobals();
      restoreHome();
    },
  };
};

export type Home = Awaited<ReturnType<typeof createHome>>;

export const PASSPHRASE = "hunter2";

/** Launches the page. `answers` takes the place of what the main process would say. */
export const launch = (
  { daemons, node, lightning, memory, pageEnds }: Home,
  { cli = {}, answers = {} }: { cli?: Partial<CliOptions>; answers?: Record<string, unknown> } = {},
) => {
  const bridge = startBridge({
    "get-cli-options": { rpcPresent: false, ...cli },
    "get-available-wallets": getAvailableWallets,
    "create-wallet": (name: string, testnet: boolean) => createWallet(testnet, name),
    "remove-wallet": async (name: string, testnet: boolean) => {
      await daemons.stopped();
      return removeWallet(testnet, name);
    },
    "remove-unfinished-wallet": async (name: string, testnet: boolean) => {
      await daemons.stopped();
      return removeUnfinishedWallet(testnet, name);
    },
    "start-wallet": daemons.start,
    "stop-wallet": daemons.stop,
    "get-tavwallet-grpc-cert-key": daemons.identity,
    ...memory,
    "reload-allowed-external-request": true,
    ...node.answers,
    ...lightning.answers,
    "clean-privacy-logs": new Uint8Array(),
    ...answers,
  });
  putBridge(bridge);
  const confirmations = answerConfirmations(bridge, true);

  const history = createPageHistory("/getstarted/initial");
  const store = configureStore(initialState(bridge.wallet), history, logError);
  let held: GetStartedEvent | undefined;
  const startPage = {
    holdNextState: (event?: GetStartedEvent) => {
      held = event;
    },
    showNavLinks: () => {},
  };
  const machine = getStartedMachine.provide({ actions: startSteps(store.dispatch, startPage) });
  let chart = createActor(machine);
  const states: string[] = [];
  /** Shows the start page anew, as after a wallet was closed. */
  const show = () => {
    chart.stop();
    chart = createActor(machine);
    states.length = 0;
    held = undefined;
    chart.subscribe(({ value }) => {
      const state = typeof value === "object" ? Object.values(value)[0]! : value;
      if (states.at(-1) !== state) states.push(state);
    });
    chart.start();
  };
  show();
  pageEnds.push(() => {
    chart.stop();
    store.dispatch({ type: "SESSION_ENDED" });
  });

  const reaches = (wanted: string) =>
    until(
      () => states.at(-1) === wanted,
      () => `the chart to reach ${wanted}: it went ${states.join(" → ")}`,
    );
  const isWaiting = () => held !== undefined;

  return {
    ...bridge,
    store,
    show,
    send: (event: GetStartedEvent) => chart.send(event),
    history,
    confirmations,
    /** Every state that the chart has been in, in order. */
    states,
    context: (): SnapshotFrom<typeof getStartedMachine>["context"] => chart.getSnapshot().context,
    reaches,
    /** Opens the wallet once it has synchronised, as the user does. */
    openWallet: async () => {
      await until(isWaiting, () => `a wallet that waits to be opened: the chart went ${states.join(" → ")}`);
      chart.send(held!);
    },
    isWaiting,

    /** Creates a wallet as the creation screens do, from a seed of its own or the given one. */
    create: async (name: string, seed?: string) => {
      const isNew = seed === undefined;
      const value = { wallet: name, isNew };
      await reaches("choosingWallet");
      chart.send({ type: "CREATE_WALLET", isNew });
      await store.dispatch(commands.createWallet({ label: name, network: "testnet", finished: false, value }));
      chart.send({ type: "SHOW_CREATE_WALLET", isNew });
      const chosen = seed ?? (await store.dispatch(loader.generateSeed())).seedBytes;
      await store.dispatch(loader.createWalletRequest("", PASSPHRASE, chosen, isNew));
      // what the creation chart reports
      chart.send({ type: "WALLET_CREATED", passPhrase: PASSPHRASE });
      return chosen;
    },
    /** Chooses a wallet from the list. */
    choose: async (name: string) => {
      await reaches("choosingWallet");
      const value = (await bridge.wallet.getAvailableWallets("testnet")).find(({ wallet }) => wallet === name)!;
      const selectedWallet = { label: name, network: "testnet", finished: value.finished, value };
      chart.send({ type: "SUBMIT_CHOOSE_WALLET", selectedWallet });
    },
  };
};

/** Looks again and again, for the slow steps of real daemons. */
const until = (isSo: () => boolean, what: () => string) =>
  eventually(() => {
    if (!isSo()) throw new Error(`waited in vain for ${what()}`);
  }, 5);

export type Launched = ReturnType<typeof launch>;
