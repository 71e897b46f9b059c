/**
 * Compares the time for reading the history of a wallet with 100,000 transactions as complete records in the page of
 * the running application to that of a plain gRPC client which receives the same messages; and measures the balances
 * that the page calculates from it.
 */
import { once } from "node:events";
import { join } from "node:path";
import { WalletLoaderService, WalletService } from "#proto/gen/walletrpc_pb.ts";
import { measureApplication } from "#test/harness/benchApplication.ts";
import { startDaemonProcess } from "#test/simnet/daemonProcess.ts";
import { passphrase, sync } from "#test/simnet/testNetwork.ts";
import { printRatio } from "../speed.ts";

// Functions passed to `evaluate` run in the page.
declare const readHistory: (walletService: string) => Promise<{ records: number; ms: number }>;
declare const readBalances: (walletService: string) => Promise<{ points: number; ms: number }>;

const TRANSACTIONS = 100_000;
const ROUNDS = 5;
const SEED = "5e".repeat(32);

await measureApplication(async ({ home, control, page, openWallet, runInPage }) => {
  await control.fill({ seed: SEED, transactions: TRANSACTIONS });
  const service = await openWallet(SEED);
  await runInPage("test/bench/page/history.ts");
  // another daemon with the same wallet, because the application keeps its own to itself
  const daemon = startDaemonProcess({
    program: "build/simnet/vavidurid.js",
    appdata: join(home, "bare"),
    network: join(home, ".quelmont-simnet"),
  });
  const bare = await daemon.connect();
  const seed = Buffer.from(SEED, "hex");
  await bare.call(WalletLoaderService, "createWallet", { privatePassphrase: passphrase, seed });
  await sync({ client: bare }, true);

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

  // both are measured alternately, and the best round of each counts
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
  daemon.child.kill();
});
