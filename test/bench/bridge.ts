/**
 * The history of a wallet of 100,000 transactions, as complete records in the page of the running application, against
 * a bare gRPC client that receives the same messages; and the balances that the page calculates from it.
 */
import { execFileSync, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium, type Frame } from "playwright-core";
import { build, type Rollup } from "vite";
import type { WalletBridge } from "#app/wallet/surface.ts";
import { WalletService } from "#proto/gen/walletrpc_pb.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { connectTo } from "#test/simnet/testClient.ts";
import { printRatio } from "../speed.ts";

// Functions given to `evaluate` run in the page.
declare const wallet: WalletBridge;
declare const readHistory: (walletService: string) => Promise<{ records: number; ms: number }>;
declare const readBalances: (walletService: string) => Promise<{ points: number; ms: number }>;

const TRANSACTIONS = 100_000;
const ROUNDS = 5;
const SEED = "5e".repeat(32);
const TIMEOUT_MS = 60_000;

const home = mkdtempSync(join(tmpdir(), "quelmont-bench-"));
mkdirSync(join(home, "tmp"));

execFileSync(process.execPath, ["scripts/build.mjs"], { stdio: ["ignore", "ignore", "inherit"] });

const application = spawn(process.execPath, ["scripts/start.mjs", "--testnet"], {
  env: {
    ...process.env,
    HOME: home,
    TMPDIR: join(home, "tmp"),
    QUELMONT_BUILT: "1",
    QUELMONT_HEADLESS: "1",
    QUELMONT_INSPECT: "1",
  },
  stdio: ["ignore", "pipe", "pipe"],
});

const findPages = async () => {
  const endpoint = await new Promise<string>((resolve, reject) => {
    let output = "";
    for (const stream of [application.stdout, application.stderr]) {
      stream.on("data", (data) => {
        output += data;
        const found = /DevTools listening on (ws:\S+)/.exec(output)?.[1];
        if (found) resolve(found);
      });
    }
    application.on("exit", () => reject(new Error(`The application ended at its start.\n${output}`)));
  });
  const browser = await chromium.connectOverCDP(endpoint);
  const frame = async (address: RegExp): Promise<Frame> => {
    for (const end = Date.now() + TIMEOUT_MS; Date.now() < end; ) {
      const frames = browser.contexts().flatMap((context) => context.pages().flatMap((page) => page.frames()));
      const found = frames.find((candidate) => address.test(candidate.url()));
      if (found) return found;
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
    throw new Error(`No page ${address}`);
  };
  return { page: await frame(/app\.html/), view: await frame(/confirmation-dialog\.html/) };
};

/** Creates the filled wallet in the application; gives the page's key and what another client needs. */
const openWallet = async (page: Frame, view: Frame) => {
  const opening = page.evaluate(async (seed) => {
    wallet.onConfirmationDialogCallbacks(
      () => {},
      () => {},
    );
    await wallet.createNewWallet("bench", true);
    const { port } = await wallet.startWallet("bench", true, {}, 20, false, false);
    const identity = wallet.getVaviduridGrpcKeyCert()!;
    const params = { isTestNet: true, walletName: "bench", address: "127.0.0.1", port, key: identity, cert: identity };
    const loader = await wallet.getLoader(params);
    await wallet.createWallet(loader, null, "bench", seed);
    const sync = await wallet.spvSync(loader, [], true, "bench");
    await new Promise<void>((resolve) => {
      sync.on("data", ({ notificationType }) => {
        if (notificationType === 0) resolve();
      });
    });
    const service = await wallet.getWalletService(true, "bench", "127.0.0.1", port, identity, identity);
    return {
      service,
      port,
      identity: new TextDecoder().decode(identity),
      directory: wallet.getWalletPath(true, "bench"),
    };
  }, SEED);
  await view.getByRole("button", { name: "Accept" }).click();
  return opening;
};

const pageScript = async (): Promise<string> => {
  const built = await build({
    configFile: false,
    // one of the packages carries a mark that a single script cannot keep
    logLevel: "error",
    define: { "process.env.NODE_ENV": '"production"' },
    build: {
      write: false,
      lib: { entry: "test/bench/page/history.ts", formats: ["iife"], name: "history" },
    },
  });
  return ([built].flat() as Rollup.RollupOutput[])[0].output[0].code;
};

const control = await controlNetwork({ directory: join(home, ".quelmont-simnet") });
try {
  await control.change({ blockSeconds: 0 });
  await control.fill({ seed: SEED, transactions: TRANSACTIONS });
  const { page, view } = await findPages();
  const { service, port, identity, directory } = await openWallet(page, view);
  await page.evaluate(await pageScript());
  const bare = connectTo(directory, `127.0.0.1:${port}`, identity);

  const receive = async () => {
    const start = performance.now();
    let received = 0;
    const request = { startingBlockHeight: 1, endingBlockHeight: 10_000_000 };
    const stream = bare.stream(WalletService, "getTransactions", request);
    stream.on("data", ({ minedTransactions }) => {
      received += minedTransactions?.transactions.length ?? 0;
    });
    await once(stream, "end");
    return { received, ms: performance.now() - start };
  };

  // they take turns, and the best round of each counts
  let [bareMs, pageMs, balancesMs] = Array<number>(3).fill(Number.POSITIVE_INFINITY);
  for (let round = 0; round < ROUNDS; round++) {
    const { received, ms } = await receive();
    const inPage = await page.evaluate((key) => readHistory(key), service);
    if (received !== inPage.records) throw new Error(`${received} transactions were sent, ${inPage.records} arrived`);
    bareMs = Math.min(bareMs, ms);
    pageMs = Math.min(pageMs, inPage.ms);
    const { points, ms: withBalancesMs } = await page.evaluate((key) => readBalances(key), service);
    if (points < received) throw new Error(`${received} transactions were sent, ${points} counted`);
    balancesMs = Math.min(balancesMs, withBalancesMs);
  }
  printRatio("time until a history is in the page / in a bare gRPC client (at most 2)", pageMs / bareMs);
  printRatio("time until its balances are calculated / until it is in the page (at most 1.5)", balancesMs / pageMs);
  bare.close();
} finally {
  control.leave();
  if (application.exitCode === null) {
    application.kill("SIGTERM");
    await once(application, "exit");
  }
  rmSync(home, { recursive: true, force: true, maxRetries: 5 });
}
// the connection to the browser keeps this process alive
process.exit();
