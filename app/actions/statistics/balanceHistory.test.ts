/*
 * Checks the balance history against a fake wallet on the test network whose tip is block 200.
 * `open` installs a history and returns a function that walks it forwards or backwards on the same
 * store, so both directions can be compared. Fixed examples pin down each event's numbers, while
 * random histories from `live` are checked against a final balance that is added up without the
 * code under test. The remaining cases cover tickets outside the pages read, unconfirmed
 * transactions, records that must fail and the estimate of block times.
 */
import fc from "fast-check";
import { expect, it, vi } from "vitest";
import type { AccountBalance, TransactionRecord } from "#app/constants/records.ts";
import { MainNetParams, TestNetParams } from "#app/constants/tavrel.ts";
import { bought, coinbaseFor, putHistory, received, revoked, sent, voted } from "#test/page/fakeHistory.ts";
import { openFakeWallet, testAccount } from "#test/page/fakeWallet.ts";
import { findTimestampByBlockHeight } from "./balanceDeltas.ts";
import { balancesStats, type HistoryOptions } from "./balanceHistory.ts";
import { generateStat } from "./statCalculation.ts";

// Vitest hoists these mocks above the imports, so the calculation already loads with the fakes in
// place.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
vi.mock("#app/middleware/walletHistory.ts", () => import("#test/page/fakeHistory.ts"));

const { CoinbaseMaturity, TargetTimePerBlock } = TestNetParams;
const TIP = 200;
/**
 * Times are in seconds and grow evenly with the height, so a time estimated between two of these
 * blocks agrees with `at` for the height in between.
 */
const at = (height: number) => ({ height, timestamp: 1_600_000_000 + height * TargetTimePerBlock });

/** Opens the test network's wallet with these transactions, at height 200. */
const open = (
  mined: TransactionRecord[],
  {
    unmined = [],
    account = {},
    known = [],
  }: Partial<Record<"unmined" | "known", TransactionRecord[]>> & {
    account?: Partial<AccountBalance>;
  } = {},
) => {
  putHistory(mined);
  const { store } = openFakeWallet(
    {
      // Mined transactions come only from `putHistory`; this call supplies just the unconfirmed
      // ones.
      getTransactions: async () => ({ mined: [], unmined }),
      getTransaction: async (_service, hash) => {
        const found = known.find(({ txHash }) => txHash === hash);
        // `fetchTicket` treats this error as a ticket of somebody else, with a commitment of 0.
        // Any other error would fail the calculation.
        if (!found) throw { code: 5, toString: () => "5 NOT_FOUND: item does not exist" };
        return found;
      },
    },
    {
      settings: { currentSettings: { network: "testnet", timezone: "local" } as never },
      grpc: {
        currentBlockHeight: TIP,
        recentBlockTimestamp: at(TIP).timestamp,
        balances: [{ ...testAccount(0, "default"), ...account }],
      },
    },
  );
  return async (options: HistoryOptions = {}) => {
    const { data } = await store.dispatch(generateStat({ calcFunction: balancesStats, ...options }));
    return data.map(({ time, series }) => ({ time: time!.getTime() / 1000, ...series }));
  };
};

it("follows coins into a ticket and back", async () => {
  // After the change is subtracted, 403 is spent: 400 locked and 3 in fees. That leaves 1000 - 403
  // = 597 spendable.
  const ticket = bought(at(20), { price: 400, fee: 3, change: 50 });
  const history = await open([received(at(10), 1000), ticket, voted(at(60), ticket, 430), sent(at(61), 7)])();
  // The fifth event has no transaction of its own: the vote's 430 mature on the final stretch to
  // the tip, giving 590 + 430 = 1020. Its `voted` is 0, so the return is not counted twice.
  expect(history).toMatchObject([
    { time: at(10).timestamp, spendable: 1000, total: 1000, delta: { received: 1000 } },
    { spendable: 597, locked: 400, total: 997, stakeFees: 3, totalStake: 403, delta: { ticket: 400 } },
    { spendable: 597, locked: 0, immature: 430, total: 1027, stakeRewards: 30, delta: { voted: 430 } },
    { spendable: 590, delta: { sent: -7 } },
    { spendable: 1020, immature: 0, total: 1020, delta: { voted: 0 } },
  ]);
});

type Step = { blocks: number; amount: number; what: "receive" | "send" | "mint" | "buy" | "vote" | "revoke" };

/** Creates a history of these steps up to the tip, and calculates the account's final balance independently. */
const live = (steps: Step[]) => {
  const mined: TransactionRecord[] = [];
  const account = { spendable: 0, immatureReward: 0, immatureStakeGeneration: 0, lockedByTickets: 0 };
  const tickets: TransactionRecord[] = [];
  // At most 20 steps of 9 blocks reach height 181, so every history stays below the tip at 200.
  let height = 1;
  for (const { blocks, amount, what } of steps) {
    // A step of 0 blocks puts several transactions into one block, which tests their order within
    // it.
    height += blocks;
    // Coins that mature exactly at the tip count as spendable, because the forward walk includes
    // the tip's height when it looks for maturing coins.
    const isMature = height + CoinbaseMaturity <= TIP;
    if (what === "receive") {
      mined.push(received(at(height), amount));
      account.spendable += amount;
    } else if (what === "send") {
      mined.push(sent(at(height), amount));
      account.spendable -= amount;
    } else if (what === "mint") {
      mined.push(coinbaseFor(at(height), amount));
      account[isMature ? "spendable" : "immatureReward"] += amount;
    } else if (what === "buy") {
      const ticket = bought(at(height), { price: amount, fee: 3, change: 20 });
      mined.push(ticket);
      tickets.push(ticket);
      // The change of 20 returns to the wallet at once, so only the price and the fee leave the
      // spendable balance.
      account.spendable -= amount + 3;
      account.lockedByTickets += amount;
    } else {
      const ticket = tickets.shift();
      // A vote or revocation without an earlier ticket adds no transaction, though its blocks
      // still pass.
      if (!ticket) continue;
      const price = ticket.credits[0]!.amount;
      mined.push(what === "vote" ? voted(at(height), ticket, price + 5) : revoked(at(height), ticket, price));
      account.lockedByTickets -= price;
      account[isMature ? "spendable" : "immatureStakeGeneration"] += what === "vote" ? price + 5 : price;
    }
  }
  return { mined, account };
};

const step = fc.record({
  blocks: fc.integer({ min: 0, max: 9 }),
  amount: fc.integer({ min: 1, max: 1000 }),
  what: fc.constantFrom<Step["what"]>("receive", "send", "mint", "buy", "vote", "revoke"),
});

it("ends with the accounts' current balances, and gives the same history backwards", async () => {
  await fc.assert(
    fc.asyncProperty(fc.array(step, { minLength: 1, maxLength: 20 }), async (steps) => {
      const { mined, account } = live(steps);
      const walk = open(mined, { account });
      const { spendable, immatureReward, immatureStakeGeneration, lockedByTickets: locked } = account;
      const held = { spendable, immature: immatureReward + immatureStakeGeneration, locked };
      // Stake totals are left out because a backward walk starts them at zero and cannot know
      // their earlier sums.
      const balancesOf = (history: Awaited<ReturnType<typeof walk>>) =>
        history.map(({ spendable, immature, locked, total }) => ({ spendable, immature, locked, total }));

      const forward = balancesOf(await walk());
      // The history is empty if the steps were only votes and revocations without tickets; then
      // there is no last point to compare.
      expect(forward.at(-1) ?? held).toMatchObject(held);
      // The backward walk reports each state before undoing its event, so reversing the list gives
      // the balances after each event, as the forward walk does.
      expect(balancesOf(await walk({ backwards: true })).reverse()).toEqual(forward);
    }),
  );
});

it("reads no further back than requested, and knows the tickets bought earlier", async () => {
  const old = bought(at(2), { price: 300 });
  const foreign = bought(at(2), { price: 70 });
  // Ten transactions per block fill heights 3 to 92, which keeps both purchases at height 2 out of
  // the pages read. The votes must therefore request their tickets, and only `old` can be found.
  const long = Array.from({ length: 900 }, (_, i) => received(at(3 + Math.floor(i / 10)), 1));
  const newest = [voted(at(150), old, 310), voted(at(150), foreign, 80)];
  const account = { spendable: 900, immatureStakeGeneration: 0 };
  const walk = open([old, foreign, ...long, ...newest], { account, known: [old] });
  const history = await walk({ backwards: true, endDate: new Date(at(92).timestamp * 1000) });
  // one page of 200, and the blocks from which coins could still mature
  expect(history.length).toBeLessThan(500);
  // Backwards, `stakeRewards` is negated but `voted` keeps its sign. The found ticket yields 310 -
  // 300 = 10, while the unknown one commits 0, so its whole 80 counts as reward. Maturing events
  // have no `voted` and drop out.
  const rewards = history.flatMap(({ delta }) => (delta.voted ? [[delta.voted, -delta.stakeRewards]] : []));
  expect(rewards).toEqual([
    [80, 80],
    [310, 10],
  ]);
});

it("includes unconfirmed transactions as the newest, only backwards", async () => {
  const waiting = received({ height: -1, timestamp: 1 }, 50);
  const walk = open([received(at(5), 10)], { unmined: [waiting], account: { spendable: 60 } });
  const [newest] = await walk({ backwards: true });
  expect(newest).toMatchObject({ spendable: 60, delta: { received: 50 } });
  // The record's own timestamp of 1 must not appear; an unconfirmed transaction is dated about
  // now.
  expect(newest!.time).toBeGreaterThan(Date.now() / 1000 - 60);
  expect((await walk()).at(-1)).toMatchObject({ spendable: 10 });
});

it.each([
  { what: "a type that nobody knows", record: { txType: "swap" as never }, error: "Unknown tx type: swap" },
  { what: "a vote that cannot be read", record: { txType: "vote" as const }, error: "Previous live ticket not found" },
])("fails with $what", async ({ record, error }) => {
  const walk = open([{ ...received(at(5), 10), ...record }]);
  await expect(walk()).rejects.toThrow(error);
});

it.each([
  { what: "in step with the blocks around it", heights: [100, 110], times: [1000, 4000] },
  { what: "at the usual pace when they took long", heights: [100, 400], times: [1000, 200_000] },
])("estimates a block's time $what", ({ heights: [from, to], times: [start, end] }) => {
  // Both cases give 2500. In step, it is 1000 + 5 * 3000 / 10. In the long gap, 300 blocks took
  // 199,000 seconds, more than 300 * 300, so the usual 300 seconds per block apply: 1000 + 5 *
  // 300. In proportion it would be about 4317.
  expect(findTimestampByBlockHeight(from!, to!, start!, end!, 5, MainNetParams)).toBe(2500);
});
