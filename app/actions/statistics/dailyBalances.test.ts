/*
 * Checks how balance events and tickets are grouped into calendar days, with the clock fixed late
 * in the evening in New York, when UTC is already a day ahead. `daysAgo` places transactions
 * relative to that moment, and `open` builds a store around them. The plain statistic yields days
 * with events in either direction, whereas the overview's days are a gapless run of fifteen ending
 * today. Further cases cover when those days are calculated anew, how failures are reported, and
 * the ticket heatmap and voting times.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { AccountBalance, TransactionRecord } from "#app/constants/records.ts";
import { TestNetParams } from "#app/constants/tavrel.ts";
import { formatLocalISODate } from "#app/helpers/dateFormat.ts";
import { putBridge } from "#test/page/bridge.ts";
import { bought, putHistory, received, revoked, sent, voted } from "#test/page/fakeHistory.ts";
import { openFakeWallet, testAccount } from "#test/page/fakeWallet.ts";
import { dailyBalancesStats, getStartupStats, refreshDays } from "./dailyBalances.ts";
import { generateStat } from "./statCalculation.ts";
import { getMyTicketsStats, getTicketsHeatmapStats } from "./ticketStatistics.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
vi.mock("#app/middleware/walletHistory.ts", () => import("#test/page/fakeHistory.ts"));

const DAY = 86_400;
const TIP = 1_000_000;
// the evening of one day in that time zone, but the next day in UTC
const NOW = Date.parse("2024-03-20T03:30:00Z") / 1000;

beforeEach(() => {
  // Stubbed before each test, because one case moves the system to Tokyo and `afterEach` undoes
  // that.
  vi.stubEnv("TZ", "America/New_York");
  // Only `Date` is faked. Real timers keep running, so asynchronous code that waits on them cannot
  // hang.
  vi.useFakeTimers({ now: NOW * 1000, toFake: ["Date"] });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

/** The time and block height of that day, if every block took the usual time. */
const daysAgo = (days: number) => ({
  height: TIP - Math.round((days * DAY) / TestNetParams.TargetTimePerBlock),
  timestamp: NOW - days * DAY,
});

const open = (mined: TransactionRecord[], account: Partial<AccountBalance> = {}, timezone = "local") => {
  putHistory(mined);
  return openFakeWallet(
    { getTransactions: async () => ({ mined: [], unmined: [] }), getTickets: async () => [] },
    {
      settings: { currentSettings: { network: "testnet", timezone } as never },
      grpc: { currentBlockHeight: TIP, balances: [{ ...testAccount(0, "default"), ...account }] },
    },
  ).store;
};

const shown = (date: Date, zone = "utc") => formatLocalISODate(date, zone);

it.each([
  { timezone: "local", days: ["2024-03-09", "2024-03-19"] },
  { timezone: "utc", days: ["2024-03-10", "2024-03-20"] },
])(
  "returns one point per day with its last balance and everything that moved, in time zone $timezone",
  async (zone) => {
    // The first pair falls on the evening of March 9 in New York, 22:30 and about 22:44, but on
    // March 10 in UTC. The second pair likewise falls on March 19 or 20. Daylight saving time
    // begins in between, so the local days are not all 24 hours long.
    const mined = [
      received(daysAgo(10), 500),
      sent(daysAgo(9.99), 100),
      received(daysAgo(0.1), 30),
      sent(daysAgo(0.05), 10),
    ];
    // The current balance must equal the sum of the history, 500 - 100 + 30 - 10 = 420, since the
    // backward calculation starts from it.
    const store = open(mined, { spendable: 420 }, zone.timezone);
    for (const backwards of [false, true]) {
      const { data } = await store.dispatch(generateStat({ calcFunction: dailyBalancesStats, backwards }));
      const points = data.map(({ time, series }) => ({ day: shown(time!), ...series }));
      // Exactly two points are expected: the days in between had no events and get none. Balances
      // are the day's last ones, while `received` and `sent` are sums over the day, with `sent`
      // negative.
      expect(backwards ? points.reverse() : points).toMatchObject([
        { day: `${zone.days[0]}T23:59:59.999Z`, spendable: 400, total: 400, received: 500, sent: -100 },
        { day: `${zone.days[1]}T23:59:59.999Z`, spendable: 420, total: 420, received: 30, sent: -10 },
      ]);
    }
  },
);

describe("for the overview", () => {
  const startupDays = async (store: ReturnType<typeof open>) => {
    await store.dispatch(getStartupStats());
    return store.getState().statistics.dailyBalances;
  };

  it.each(["local", "utc"])("carries balances over days without events, in time zone %s", async (timezone) => {
    const ticket = bought(daysAgo(3), { price: 300 });
    const mined = [received(daysAgo(5), 1000), ticket, voted(daysAgo(1), ticket, 310)];
    const days = await startupDays(open(mined, { spendable: 1010 }, timezone));
    // The dates carry the chosen zone's calendar day in their local fields, so `getDate()` ends at
    // 20 for UTC although New York still has the 19th.
    expect(days.map(({ time }) => time.getDate())).toEqual(
      Array.from({ length: 15 }, (_, i) => (timezone === "utc" ? 6 : 5) + i),
    );
    const series = days.map(({ series }) => series);
    // The last index, 14, is today, so the receipt five days ago lands at index 9. The vote at
    // index 13 raises the total by its reward of 10, whether or not the returned 310 are spendable
    // yet.
    expect(series.map(({ total }) => total)).toEqual([...Array(9).fill(0), 1000, 1000, 1000, 1000, 1010, 1010]);
    // Amounts moved belong to their own day and return to 0, unlike balances, which carry over.
    expect(series.map(({ received }) => received)).toEqual([...Array(9).fill(0), 1000, 0, 0, 0, 0, 0]);
    // Locked from the purchase at index 11 until the vote at index 13, whose day already ends with
    // 0.
    expect(series.map(({ locked }) => locked)).toEqual([...Array(11).fill(0), 300, 300, 0, 0]);
    expect(series.map(({ voted }) => voted)).toEqual([...Array(13).fill(0), 310, 0]);
  });

  it("includes what an old wallet held before the first day", async () => {
    // The receipt lies far outside the fifteen days, so its 7 can only show up as a balance
    // carried into the first of them.
    const days = await startupDays(open([received(daysAgo(400), 7)], { spendable: 7 }));
    expect(days.map(({ series }) => series.spendable)).toEqual(Array(15).fill(7));
  });

  it("ends with the current balance although the newest block lies after the system's time", async () => {
    const days = await startupDays(
      open([received(daysAgo(2), 7), received({ height: TIP, timestamp: NOW + 2 * DAY }, 5)], { spendable: 12 }),
    );
    // The block dated two days ahead is counted on today, the last day, instead of adding later
    // days or being dropped: 7 + 5 = 12.
    expect(days.map(({ series }) => series.spendable)).toEqual([...Array(12).fill(0), 7, 7, 12]);
  });

  it("shows an empty wallet with zeros", async () => {
    const store = open([]);
    const { data, series } = await store.dispatch(generateStat({ calcFunction: dailyBalancesStats }));
    // Built from the announced series names, so a series missing from the point fails the
    // comparison too.
    const zeros = Object.fromEntries(series.map(({ name }) => [name, 0]));
    // Without events there is still one point, at the end of the day that contains time 0. In New
    // York that is December 31, 1969, five hours behind UTC.
    expect(data).toEqual([{ time: new Date("1970-01-01T04:59:59.999Z"), series: zeros }]);
    expect((await startupDays(store)).map((day) => day.series)).toEqual(Array(15).fill(zeros));
  });

  it.each([
    { cause: "another day begins", change: () => void vi.setSystemTime((NOW + 3 * DAY) * 1000), today: "2024-03-22" },
    {
      cause: "the clock is set back",
      change: () => void vi.setSystemTime((NOW - 2 * DAY) * 1000),
      today: "2024-03-17",
    },
    { cause: "the system's time zone changes", change: () => void vi.stubEnv("TZ", "Asia/Tokyo"), today: "2024-03-20" },
  ])("calculates the days anew when $cause, and only then", async ({ change, today }) => {
    const store = open([received(daysAgo(4), 7)], { spendable: 7 });
    const before = await startupDays(store);
    await store.dispatch(refreshDays());
    // `toBe` compares identity: an unchanged day must keep the same array, which proves that
    // nothing was calculated again.
    expect(store.getState().statistics.dailyBalances).toBe(before);
    change();
    await store.dispatch(refreshDays());
    const days = store.getState().statistics.dailyBalances;
    expect(formatLocalISODate(days.at(-1)!.time, "local")).toContain(`${today}T23:59:59`);
    // The receipt must appear on exactly one day, so new days replace the old ones and are not
    // added to them.
    expect(days.filter(({ series }) => series.received === 7)).toHaveLength(1);
  });

  it("runs one calculation at a time, and reports a failure", async () => {
    vi.spyOn(console, "error").mockReturnValue();
    const store = open([{ ...received(daysAgo(1), 5), txType: "swap" as never }]);
    // Both calls start before either has finished. A single error message shows that the second
    // did not run a calculation of its own.
    await Promise.all([store.dispatch(getStartupStats()), store.dispatch(getStartupStats())]);
    // The attempt flag must be cleared after a failure as well, or it would look as if a
    // calculation were still running.
    expect(store.getState().statistics.getStartupStatsAttempt).toBe(false);
    expect(store.getState().snackbar.messages).toMatchObject([
      { type: "Error", values: { originalError: "Error: Unknown tx type: swap" } },
    ]);
  });
});

it("counts every ticket and vote on its day, for half a year", async () => {
  // The oldest ticket is bought one day before the 182 days shown, so its purchase is not counted,
  // but it still appears as live and voted on the first day.
  const [older, first, last] = [182, 181, 1].map((days) => bought(daysAgo(days), { price: 1 }));
  const store = open([older!, first!, voted(daysAgo(181), older!, 2), revoked(daysAgo(2), first!, 1), last!]);
  await store.dispatch(getTicketsHeatmapStats());
  const days = store.getState().statistics.ticketDataHeatmap!;
  expect(days).toHaveLength(182);
  const busy = days.flatMap(({ date: _, count, ...kinds }, i) => {
    const events = Object.entries(kinds).flatMap(([kind, times]) => (times ? [`${times} ${kind}`] : []));
    // Index 0 is 181 days ago and index 181 is today. Days with a count of 0 are dropped, and the
    // kinds are joined by bare commas because the array is turned into a string.
    return count > 0 ? [`${181 - i} days ago ${count}: ${events}`] : [];
  });
  // bought before midnight, the ticket becomes live after it
  expect(busy).toEqual([
    "181 days ago 3: 1 live,1 maturing,1 vote",
    "180 days ago 1: 1 live",
    "2 days ago 1: 1 revoke",
    "1 days ago 1: 1 maturing",
    "0 days ago 1: 1 live",
  ]);
});

it("counts the days until the votes, also where slow blocks delayed them", async () => {
  const store = open([]);
  const ticket = (days: number, status = "voted") => ({
    status,
    ticket: { timestamp: 0 },
    spender: { timestamp: days * DAY },
  });
  // Days are rounded down, so 3.5 and 3 share one bar, and 99 must still have a place on the axis.
  // The last ticket has a spender time but is not counted, because its status is not voted.
  putBridge({ wallet: { getTickets: async () => [ticket(3.5), ticket(3), ticket(99), ticket(5, "live")] as never } });
  await store.dispatch(getMyTicketsStats());
  const { voteTime, fullDailyBalances } = store.getState().statistics;
  expect(voteTime!.data.map(({ series }) => series).filter(({ count }) => count > 0)).toEqual([
    { daysToVote: 3, count: 2 },
    { daysToVote: 99, count: 1 },
  ]);
  // The same command also fills the full daily balances; an empty history gives the single zero
  // point.
  expect(fullDailyBalances).toHaveLength(1);
});
