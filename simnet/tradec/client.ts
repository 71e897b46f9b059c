/**
 * The functions of the simulated exchange library. The client runs for one wallet at a time, from `startCore` to
 * `shutdown`.
 *
 * Orders for the program "tradec" (`simnet/control`): the calls are the names of all functions except `startCore` and
 * `shutdown`, the instance is the client's database file.
 */
import { appendFileSync, mkdirSync } from "node:fs";
import { dirname } from "node:path";
import { COIN_ASSET } from "#app/constants/tavrel.ts";
import { joinNetwork } from "#simnet/chain/client.ts";
import { connectionDropped, createOrderHandler, type OrderHandler } from "#simnet/chain/orderHandler.ts";
import type { Call } from "./calls.ts";
import { Trader } from "./trader.ts";
import { serveTradingPage } from "./tradingPage.ts";
import type { Registration } from "./walletDaemon.ts";

/**
 * With `never` as the parameter, functions that take different parameters fit into one record; the
 * caller has to cast what it passes.
 */
type Functions = Record<string, (params: never) => unknown>;

type Core = {
  functions: Functions;
  enter: (name: string) => ReturnType<OrderHandler["applyOrders"]>;
  stop: () => Promise<void>;
};

/**
 * The passphrase arrives beside `config`, not in it; `register` joins the two and turns null into
 * an empty passphrase.
 */
type WalletParams = { appPass: string; pass: string | null; assetID: number; config: Omit<Registration, "pass"> };

const startCore = async ({ dbPath, logFilename, net }: { dbPath: string; logFilename: string; net: number }) => {
  // Has to come before the first `log`, since appending creates a missing file but not a missing
  // directory.
  mkdirSync(dirname(logFilename), { recursive: true });
  const log = (text: string): void =>
    appendFileSync(logFilename, `${new Date().toISOString().replace("T", " ").slice(0, -1)} [INF] CORE: ${text}\n`);
  const network = await joinNetwork({ testnet: net === 1 });
  const orderHandler = createOrderHandler(network, "tradec", dbPath);
  const trader = new Trader(dbPath);
  // Does nothing until `startServer` replaces it, so that `shutdown` also works for a client that
  // never served a page.
  let closePage = async (): Promise<void> => {};
  log("started");

  // Serves both `CreateWallet` and `UpdateWallet`. The log line is written only after the daemon
  // has accepted the settings, and it names the account but no password.
  const register = async ({ appPass, pass, assetID, config }: WalletParams): Promise<void> => {
    if (assetID !== COIN_ASSET) throw new Error(`there is no wallet for asset ${assetID}`);
    await trader.register(appPass, { ...config, pass: pass ?? "" });
    log(`connected to the wallet's account ${config.account}`);
  };

  const functions = {
    startServer: async ({ sitedir, webaddr }: { sitedir: string; webaddr: string }) => {
      closePage = await serveTradingPage(trader, sitedir, webaddr, log);
      log(`serving ${webaddr}`);
    },
    IsInitialized: () => trader.isInitialized,
    Init: ({ pass, seed }: { pass: string; seed?: string | null }) => {
      trader.initialize(pass, seed);
      log(seed ? "initialized from a seed" : "initialized");
    },
    Login: async ({ pass }: { pass: string }) => {
      await trader.login(pass);
      log("logged in");
    },
    Logout: async () => {
      await trader.logout();
      log("logged out");
    },
    ExportSeed: ({ pass }: { pass: string }) => trader.exportSeed(pass),
    // `wallet` is null while none is stored. After a restart a stored wallet shows `running:
    // false` until a login or a reading of the balance has unlocked its account.
    User: () => ({
      initialized: trader.isInitialized,
      loggedIn: trader.isLoggedIn,
      assets: {
        [COIN_ASSET]: {
          id: COIN_ASSET,
          symbol: "tav",
          wallet: trader.hasWallet ? { running: trader.isConnected } : null,
        },
      },
    }),
    CreateWallet: async (params: WalletParams) => {
      // This check is the only difference from `UpdateWallet`, which replaces a stored wallet.
      if (trader.hasWallet) throw new Error("wallet already exists");
      await register(params);
    },
    UpdateWallet: register,
    SetWalletPassword: async ({ appPass, pass }: { appPass: string; pass: string }) => {
      await trader.changeWalletPassphrase(appPass, pass);
      log("the wallet has a new passphrase");
    },
  };

  return {
    functions: functions as Functions,
    // requests contain passphrases, so they are left out of the record that tests can read
    enter: (name: string) => orderHandler.applyOrders(name, () => ({})),
    // The page is closed first, so it takes no new requests once the network has been left.
    stop: async () => {
      await closePage();
      network.leave();
      log("shut down");
    },
  };
};

export const createClient = (): Call => {
  let core: Core | undefined;
  return async (name, params) => {
    if (name === "startCore") {
      if (core) throw new Error("the core is already running");
      // `core` is set only when the start has succeeded, so a failed `startCore` can be repeated.
      core = await startCore(params as never);
      return;
    }
    if (name === "shutdown") {
      // The optional chaining makes `shutdown` without a running core succeed and do nothing.
      await core?.enter(name);
      await core?.stop();
      core = undefined;
      return;
    }
    if (!core) throw new Error("the core is not running");
    // Looks at own properties only, so an inherited name such as `toString` counts as unknown.
    if (!Object.hasOwn(core.functions, name)) throw new Error(`unknown function ${name}`);
    const order = await core.enter(name);
    // The function runs before an answer is lost, so its effects remain: after a lost answer to
    // `CreateWallet` the wallet is stored, and a second attempt fails with "wallet already
    // exists".
    const answer = await core.functions[name](params as never);
    // This promise never settles. `answerCalls` handles one call at a time, so later calls on the
    // same connection wait as well.
    if (order?.lostAnswer === "silent") return new Promise(() => {});
    if (order?.lostAnswer) throw connectionDropped();
    return answer;
  };
};
