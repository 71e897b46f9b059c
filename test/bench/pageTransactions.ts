/**
 * Measures how a wallet's history affects the page's speed: 100,000 transactions against 100, each wallet with its
 * daemon in a separate process.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import { getWalletPath } from "#app/config/paths.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { startDaemon } from "#simnet/vavidurid/services/daemon.ts";
import { answerConfirmations, startBridge } from "#test/bridge/testBridge.ts";
import { printRatio } from "../speed.ts";
import type { Synchronised } from "./page/transactions.ts";

/**
 * The network is filled for this seed and the wallet is created from it, so both must use the same
 * one for the wallet to find the transactions.
 */
const SEED = "5e".repeat(32);
const PASSPHRASE = "passphrase";
const ROUNDS = 3;
const NEW_TRANSACTIONS = 20;
const PAGES = 500;

const elapsed = async (work: () => Promise<unknown>): Promise<number> => {
  const start = performance.now();
  await work();
  return performance.now() - start;
};

/** The page's own computing time, without waiting for a daemon. */
const worked = async (work: () => Promise<unknown>): Promise<number> => {
  // CPU time counts this process only, so the daemons' work in their own processes stays out. The
  // unit is microseconds, unlike that of `elapsed`, which doesn't matter in a ratio.
  const start = process.cpuUsage();
  await work();
  const { user, system } = process.cpuUsage(start);
  return user + system;
};

const compare = async (program: string) => {
  const home = mkdtempSync(join(tmpdir(), "quelmont-bench-"));
  process.env.HOME = home;
  globalThis.fetch = async () => {
    throw new Error("no outside service can be reached");
  };
  // the page would log every failed request
  console.error = () => {};
  // Clean-up steps are added as things are started and run in reverse. The directory's removal
  // comes first here and therefore runs last, when the daemons that use it have exited.
  const ends: (() => unknown)[] = [() => rmSync(home, { recursive: true, force: true, maxRetries: 5 })];
  let identity: Uint8Array;
  // The key is looked up at each request, so the page gets that of the wallet opened last.
  const bridge = startBridge({ "get-service-endpoints": {}, "get-tavwallet-grpc-cert-key": () => identity });
  answerConfirmations(bridge, true);
  Object.assign(globalThis, bridge);
  // This import must stay dynamic: the page's modules access the bridge while they load, and a
  // static import would run before it is put on `globalThis`.
  const { openPage } = await import("./page/transactions.ts");
  const { wallet } = bridge;

  /** Creates a wallet with this many transactions, and returns a function that opens a page for it. */
  const synchronise = async (transactions: number) => {
    const walletName = `of ${transactions}`;
    const network = join(home, "networks", walletName);
    const control = await controlNetwork({ directory: network });
    ends.push(() => control.leave());
    await control.change({ blockSeconds: 0 });
    await control.fill({ seed: SEED, transactions });

    const appdata = getWalletPath(true, walletName);
    mkdirSync(appdata, { recursive: true });
    // Runs this same program again; the two additional arguments make it take the daemon's branch
    // at the end.
    const daemon = spawn(process.execPath, [program, appdata, network], { stdio: ["ignore", "pipe", "inherit"] });
    ends.push(async () => {
      daemon.kill("SIGKILL");
      await once(daemon, "exit");
    });
    const [line] = await once(createInterface({ input: daemon.stdout }), "line");
    const { address, clientCertificate } = JSON.parse(line);
    const [host, port] = address.split(":");
    const key = new TextEncoder().encode(clientCertificate);
    const loader = await wallet.getLoader({ isTestNet: true, walletName, address: host, port, key, cert: key });
    await wallet.createWallet(loader, null, PASSPHRASE, SEED);
    const sync = await wallet.spvSync(loader, [], true, PASSPHRASE);
    await new Promise<void>((resolve) => {
      sync.on("data", ({ notificationType }) => {
        if (notificationType === 0) resolve();
      });
    });
    const walletService = await wallet.getWalletService(true, walletName, host, port, key, key);
    const { height } = await wallet.bestBlock(walletService);
    const synchronised: Synchronised = { walletName, walletService, port, height };
    // Each call opens a page with a new store, so no round profits from history that an earlier
    // one loaded.
    return () => {
      identity = key;
      return openPage(wallet, synchronised);
    };
  };

  /** Both are measured alternately, and the best round of each counts. */
  const best = async (rounds: number, ...measures: (() => Promise<number>)[]): Promise<number[]> => {
    const found = measures.map(() => Number.POSITIVE_INFINITY);
    for (let round = 0; round < rounds; round++) {
      // Measures run one after the other, never at once. Rounds of 30, 25 and 28 count as 25,
      // since other load on the machine can only add time.
      for (const [i, measure] of measures.entries()) found[i] = Math.min(found[i]!, await measure());
    }
    return found;
  };

  try {
    const wallets = [await synchronise(100_000), await synchronise(100)];
    const opening = wallets.map((open) => async () => {
      const page = open();
      const ms = await elapsed(page.start);
      page.close();
      return ms;
    });
    const [longOpening, shortOpening] = await best(ROUNDS, ...opening);
    printRatio(
      "time until a wallet shows, of 100,000 transactions / of 100 (at most 1.5)",
      longOpening! / shortOpening!,
    );

    const [long, short] = wallets.map((open) => open());
    // also warms up the JavaScript engine
    await short!.load(PAGES);
    const first = await worked(() => long!.load(PAGES));
    let last = first;
    while (!long!.isAtEnd()) {
      const work = await worked(() => long!.load(PAGES));
      // The last load may stop before `PAGES` pages and would look cheap, so it isn't counted.
      // With 1,200 pages, the loads are 500, 500 and 200, and the second is compared with the
      // first.
      if (!long!.isAtEnd()) last = work;
    }
    printRatio("work for a page at the end of a long history / at its start (at most 1.5)", last / first);

    // `receive` fetches the block's transactions before `worked` starts, so only handling them in
    // the page is measured.
    const receiving = [long!, short!].map((page) => async () => worked(await page.receive()));
    const [longNews, shortNews] = await best(NEW_TRANSACTIONS, ...receiving);
    printRatio("work for a new transaction, among 100,000 / among 100 (at most 1.5)", longNews! / shortNews!);
  } finally {
    // This also runs after a failure, and then ends whatever had been started by that time.
    for (const end of ends.reverse()) await end();
  }
};

const [, program, appdata, network] = process.argv;
if (appdata && network) {
  // Port 0 lets the system choose a free port, so both daemons can run side by side. The parent
  // learns the port from the printed address.
  const options = { appdata, testnet: true, gapLimit: 20, grpcListen: "127.0.0.1:0", issueClientCert: true };
  const { address, clientCertificate } = await startDaemon(options, network);
  console.log(JSON.stringify({ address, clientCertificate }));
} else {
  await compare(program!);
  // Both pages of the later measurements are still open, and what they hold could keep the process
  // alive.
  process.exit();
}
