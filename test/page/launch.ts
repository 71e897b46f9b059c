/**
 * Runs the page's core on the local network, without a window: the store, the start-up state machine, the real bridge,
 * and real wallet daemons. The main process's own modules answer, except that the daemons run in the test's process.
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

/** Not shortened, unlike the page's timers. */
export { setTimeout as pause } from "node:timers/promises";

/** Shortens the page's timers to a tenth, so that tests are faster. */
const shortenTimers = () => {
  const { setTimeout: wait } = globalThis;
  const shortened = (work: () => void, ms = 0, ...args: []) => wait(work, ms < 200 ? ms : ms / 10, ...args);
  vi.stubGlobal("setTimeout", Object.assign(shortened, wait));
};

/** Creates a home with its own chain, in which the application can be launched several times. */
export const createHome = async (settings: Partial<GlobalConfig> = {}) => {
  const restoreHome = useTemporaryHome();
  vi.stubGlobal("fetch", async () => {
    throw new Error("no outside service can be reached");
  });
  shortenTimers();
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

  /** What the main process remembers for the page, also after a reload. */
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

  /** Closes each launched page: one that kept running would write to the next home, or to the real one. */
  const pageEnds: (() => void)[] = [];

  return {
    /** The local network's directory. */
    directory,
    control,
    pageEnds,
    daemons,
    node,
    lightning,
    memory,
    settings: config,
    /** The names of all wallet directories. */
    wallets: () => readdirSync(wallets),
    /** The content of the wallet's own configuration file. */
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

/** Launches the page. `answers` overrides the main process's answers. */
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
  const machine = getStartedMachine.provide({ actions: startSteps(store.dispatch, { showNavLinks: () => {} }) });
  let chart = createActor(machine);
  const states: string[] = [];
  /** Shows the start page again, as after closing a wallet. */
  const show = () => {
    chart.stop();
    chart = createActor(machine);
    states.length = 0;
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
  const isWaiting = () => Boolean(chart.getSnapshot().context.isSynced);

  return {
    ...bridge,
    store,
    show,
    send: (event: GetStartedEvent) => chart.send(event),
    history,
    confirmations,
    /** Every state of the start-up state machine so far, in order. */
    states,
    context: (): SnapshotFrom<typeof getStartedMachine>["context"] => chart.getSnapshot().context,
    reaches,
    /** Opens the wallet once it has synchronised, like the user's button. */
    openWallet: async () => {
      await until(isWaiting, () => `a wallet that waits to be opened: the chart went ${states.join(" → ")}`);
      chart.send({ type: "SHOW_SETTING_UP_WALLET" });
    },
    isWaiting,

    /** Creates a wallet like the creation screens, from a new seed or the given one. */
    create: async (name: string, seed?: string) => {
      const isNew = seed === undefined;
      const value = { wallet: name, isNew };
      await reaches("choosingWallet");
      chart.send({ type: "CREATE_WALLET", isNew });
      await store.dispatch(commands.createWallet({ label: name, network: "testnet", finished: false, value }));
      chart.send({ type: "SHOW_CREATE_WALLET", isNew });
      const chosen = seed ?? (await store.dispatch(loader.generateSeed())).seedBytes;
      await store.dispatch(loader.createWalletRequest("", PASSPHRASE, chosen, isNew));
      // the event that the creation's state machine sends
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

/** Polls a condition, for the slow steps of real daemons. */
const until = (isSo: () => boolean, what: () => string) =>
  eventually(() => {
    if (!isSo()) throw new Error(`waited in vain for ${what()}`);
  }, 5);

export type Launched = ReturnType<typeof launch>;
