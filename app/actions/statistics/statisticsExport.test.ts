/*
 * Exports made-up wallet histories to a disk in memory, and checks the exact lines as well as what
 * the user is told. Each test opens its own wallet, which puts the history in place, builds the
 * store and records every change of the export's state. Most expected values follow from one short
 * history of four transactions, a second apart for each block of height. The failure cases replace
 * a single disk function or transaction, and expect one error and no finished file.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { Bridge } from "#app/bridge.ts";
import type { TransactionRecord } from "#app/constants/records.ts";
import { eventually } from "#test/eventually.ts";
import { putBridge } from "#test/page/bridge.ts";
import { bought, putHistory, received, sent, voted } from "#test/page/fakeHistory.ts";
import { openFakeWallet, testAccount } from "#test/page/fakeWallet.ts";
import { balancesStats } from "./balanceHistory.ts";
import { dailyBalancesStats } from "./dailyBalances.ts";
import type { Calculation } from "./statCalculation.ts";
import { exportStatToCSV, ticketStats, transactionStats } from "./statisticsExport.ts";
import { voteTimeStats } from "./ticketStatistics.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
// The history is read through this module, so replacing it lets `putHistory` decide which
// transactions the statistics see.
vi.mock("#app/middleware/walletHistory.ts", () => import("#test/page/fakeHistory.ts"));

/**
 * Each block comes one second after the one before: height 20 is 10:00:20 UTC, or 05:00:20 in New
 * York.
 */
const at = (height: number) => ({ height, timestamp: Date.parse("2021-03-04T10:00:00Z") / 1000 + height });

// The expected local times end in -0500, whatever zone the machine that runs the tests is in.
beforeEach(() => {
  vi.stubEnv("TZ", "America/New_York");
});
afterEach(() => {
  vi.unstubAllEnvs();
});

type Setting = { currencyDisplay?: string; timezone?: string };

/** Opens a wallet with these transactions and tickets, and a disk that keeps each file once it is closed. */
const open = (
  mined: TransactionRecord[],
  {
    settings = {},
    tickets = [],
    disk = {},
  }: { settings?: Setting; tickets?: unknown[]; disk?: Partial<Bridge["fs"]> } = {},
) => {
  putHistory(mined);
  // A file is in `opened` while it is written, and moves to `files` only when closed as complete.
  // One that is given up disappears from both.
  const files: Record<string, string> = {};
  const opened: Record<string, string> = {};
  const wallet = { getTickets: async () => tickets as never, getServiceEndpoints: () => ({}) as never };
  const { store } = openFakeWallet(wallet, {
    settings: {
      currentSettings: { network: "testnet", currencyDisplay: "TAV", timezone: "local", ...settings } as never,
    },
    grpc: { currentBlockHeight: 100, recentBlockTimestamp: at(100).timestamp, balances: [testAccount(0, "default")] },
  });
  // The functions of `disk` are spread last, so a test can replace one of these and keep the
  // others.
  const fs: Partial<Bridge["fs"]> = {
    openWritable: (path) => {
      opened[path] = "";
      return path;
    },
    writeSync: (path, data) => {
      opened[path] += data;
      return data.length;
    },
    closeSync: (path, isGivenUp) => {
      if (!isGivenUp) files[path] = opened[path]!;
      delete opened[path];
    },
    ...disk,
  };
  putBridge({ wallet, fs });
  // Logs "runs" while an export is going on, and otherwise the values of the newest notice as
  // JSON. Repeated entries are skipped, because the store also notifies of changes that don't
  // concern the export.
  const told: string[] = [];
  store.subscribe(() => {
    const { control, snackbar } = store.getState();
    const notice = snackbar.messages.at(-1)?.values;
    const now = control.exportingData ? "runs" : JSON.stringify(notice ?? "");
    if (told.at(-1) !== now) told.push(now);
  });
  return { store, files, opened, told };
};

/**
 * Gives undefined if the file was never completed. The line break at the end of a file gives a
 * last, empty element.
 */
const exported = async (wallet: ReturnType<typeof open>, calcFunction: Calculation) => {
  await wallet.store.dispatch(exportStatToCSV({ calcFunction, csvFilename: "/a.csv" }));
  return wallet.files["/a.csv"]?.split("\n");
};

const ticket = bought(at(20), { price: 400_000_000, fee: 3000 });
/**
 * In coins: 10 come in, the ticket takes 4.00003, the vote returns 4.3 and 5 atoms go out, which
 * leaves 10.29996995, as the daily balances expect.
 */
const life = [received(at(10), 1_000_000_000), ticket, voted(at(30), ticket, 430_000_000), sent(at(40), 5)];
const HASH = '"0{60}[0-9a-f]{4}"';

// The balances have five rows for four transactions: the vote's return from second 30 matures at
// second 45 without a transaction, and 599996995 + 430000000 = 1029996995 atoms become spendable.
it.each<{ of: string; calcFunction: Calculation; settings?: Setting; lines: RegExp[] }>([
  {
    of: "transactions",
    calcFunction: transactionStats,
    lines: [
      /^"time","hash","type","direction","fee","amount","credits","debits"$/,
      new RegExp(
        `^"2021-03-04T05:00:10.000-0500",${HASH},"regular","received",0.00000000,10.00000000,10.00000000,0.00000000$`,
      ),
      new RegExp(`^"2021-03-04T05:00:20.000-0500",${HASH},"ticket",,0.00003000,-0.00003000,4.00000000,4.00003000$`),
      new RegExp(`^"2021-03-04T05:00:30.000-0500",${HASH},"vote",,0.00000000,0.30000000,4.30000000,4.00000000$`),
      new RegExp(
        `^"2021-03-04T05:00:40.000-0500",${HASH},"regular","sent",0.00000000,-0.00000005,0.00000000,0.00000005$`,
      ),
    ],
  },
  {
    of: "balances in atoms, by UTC",
    calcFunction: balancesStats,
    settings: { currencyDisplay: "atoms", timezone: "utc" },
    lines: [
      /^"time","spendable","immature","locked","immatureNonWallet","lockedNonWallet","total","stakeRewards","stakeFees","totalStake"$/,
      /^"2021-03-04T10:00:10.000Z",1000000000,0,0,0,0,1000000000,0,0,0$/,
      /^"2021-03-04T10:00:20.000Z",599997000,0,400000000,0,0,999997000,0,3000,400003000$/,
      /^"2021-03-04T10:00:30.000Z",599997000,430000000,0,0,0,1029997000,30000000,3000,400003000$/,
      /^"2021-03-04T10:00:40.000Z",599996995,430000000,/,
      /^"2021-03-04T10:00:45.000Z",1029996995,0,/,
    ],
  },
  {
    of: "daily balances",
    calcFunction: dailyBalancesStats,
    settings: { timezone: "utc" },
    lines: [
      /^"time","spendable",.*,"totalStake","sent","received","voted","revoked","ticket"$/,
      /^"2021-03-04T23:59:59.999Z",10.29996995,.*,4.00003000,-0.00000005,10.00000000,4.30000000,0.00000000,4.00000000$/,
    ],
  },
])("writes $of", async ({ calcFunction, settings, lines }) => {
  const written = await exported(open(life, { settings }), calcFunction);
  expect(written?.pop()).toBe("");
  // Arrays must be equally long to be equal, so a surplus line fails the test as well.
  expect(written).toEqual(lines.map((line) => expect.stringMatching(line)));
});

it("writes tickets, with empty fields for values that don't exist yet, and with the decimals of the unit", async () => {
  // Stands for the spender of a ticket that has not voted: the missing hash marks it.
  const unspent = { ...received(at(0), 0), txHash: null };
  const tickets = [
    { status: "live", ticket, spender: unspent },
    { status: "voted", ticket, spender: life[2] },
  ];
  const wallet = open(life, { tickets });
  const stamp = '"2021-03-04T05:00:20.000-0500"';
  // A missing time is written as a quoted empty string, but a missing hash or amount as nothing
  // between the commas.
  expect(await exported(wallet, ticketStats)).toEqual([
    '"time","spenderTimestamp","status","ticketHash","spenderHash","sentAmount","returnedAmount"',
    `${stamp},"","live","${ticket.txHash}",,4.00003000,`,
    `${stamp},"2021-03-04T05:00:30.000-0500","voted","${ticket.txHash}","${life[2]!.txHash}",4.00003000,4.30000000`,
    "",
  ]);
  // The vote came ten seconds after the purchase, so it counts for day 0. Counts are no amounts,
  // yet they get the unit's eight decimals.
  expect((await exported(wallet, voteTimeStats))?.slice(0, 3)).toEqual([
    '"daysToVote","count"',
    "0.00000000,1.00000000",
    "1.00000000,0.00000000",
  ]);
  // A calculation written by hand, to export text with quotation marks and a series without a time
  // column.
  const quoted: Calculation = (calculation) => async () => {
    calculation.startFunction({ series: [{ name: "text" }], noTimestamp: true });
    calculation.progressFunction(undefined, { text: 'a "b"' });
    calculation.endFunction();
  };
  expect(await exported(wallet, quoted)).toEqual(['"text"', '"a \\"b\\""', ""]);
});

/**
 * Returns a function, so that the error is thrown when the disk is used and not while the table of
 * cases is built.
 */
const failing = (message: string) => () => {
  throw new Error(message);
};

it.each<{ when: string; disk?: Partial<Bridge["fs"]>; mined?: TransactionRecord[]; error: string }>([
  {
    when: "the user keeps the old file",
    disk: { openWritable: failing("User canceled file overwrite") },
    error: "User canceled file overwrite",
  },
  { when: "the disk is full", disk: { writeSync: failing("ENOSPC") }, error: "ENOSPC" },
  { when: "the file cannot be closed", disk: { closeSync: failing("EIO") }, error: "EIO" },
  {
    when: "the history cannot be read",
    mined: [{ ...life[0]!, txType: "swap" as never }],
    error: "Unknown tx type: swap",
  },
])("ends with one error when $when", async ({ disk, mined = life, error }) => {
  const { store, files, opened, told } = open(mined, { disk });
  await store.dispatch(exportStatToCSV({ calcFunction: balancesStats, csvFilename: "/a.csv" }));
  // Exactly two entries: a failure that leads to further ones, such as a second failed close, must
  // still be reported once.
  expect(told).toEqual(["runs", JSON.stringify({ originalError: `Error: ${error}` })]);
  expect(files).toEqual({});
  // With a replaced `closeSync`, nothing removes the file from `opened`, so this can't be checked.
  if (!disk?.closeSync) expect(opened).toEqual({});
});

it("reports a complete file only after closing it, and an incomplete one when the wallet closes", async () => {
  const { store, told, files } = open(life);
  await store.dispatch(exportStatToCSV({ calcFunction: transactionStats, csvFilename: "/a.csv" }));
  expect(told).toEqual(["runs", '{"filename":"/a.csv"}']);

  store.dispatch({ type: "SESSION_OPENED" });
  const exporting = store.dispatch(exportStatToCSV({ calcFunction: transactionStats, csvFilename: "/b.csv" }));
  // Lets the export go on in small steps until it has started, so that the session ends in the
  // middle of it.
  while (told.at(-1) !== "runs") await Promise.resolve();
  store.dispatch({ type: "SESSION_ENDED" });
  await expect(exporting).rejects.toThrow("the wallet was closed");
  // The caller's promise rejects at once, while the export itself still runs on to report the
  // error, hence the wait.
  await eventually(() => expect(told.at(-1)).toBe('{"originalError":"WalletClosed: the wallet was closed"}'));
  // The second file was given up, so only the first one was kept.
  expect(Object.keys(files)).toEqual(["/a.csv"]);
});
