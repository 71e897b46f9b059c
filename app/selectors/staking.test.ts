/*
 * Checks the ticket numbers, the price interval, the block times and the state of automatic
 * buying, each on a small state made by `testState`. Whatever a test leaves out has its initial
 * value, so the expected numbers also rest on the main network's parameters: 144 blocks per price
 * interval and 300 seconds per block.
 */
import { expect, it, vi } from "vitest";
import type { StakeInfo } from "#app/constants/records.ts";
import { slices } from "#app/reducers/index.ts";
import { testState } from "#test/page/testState.ts";
import * as selectors from "./index.ts";

it("counts unspent tickets as active in SPV mode", () => {
  // Unspent and live differ on purpose, so that the result shows which was used: 2 + 10 = 12 in
  // SPV mode, 2 + 7 = 9 otherwise. Without a response the count is 0.
  const getStakeInfoResponse = { unspent: 10, live: 7, immature: 2 } as StakeInfo;
  const active = (spvMode: boolean) =>
    selectors.activeTicketsCount(
      testState({
        grpc: { getStakeInfoResponse },
        settings: { currentSettings: { ...slices.settings.initial.currentSettings, spvMode } },
      }),
    );
  expect([active(true), active(false), selectors.activeTicketsCount(testState())]).toEqual([12, 9, 0]);
});

// The height is taken modulo 144: 300 leaves 12, so 132 blocks remain. At a multiple such as 288 a
// new interval begins, and 144 blocks remain rather than 0.
it.each([
  { height: 0, passed: 0, left: 144 },
  { height: 288, passed: 0, left: 144 },
  { height: 300, passed: 12, left: 132 },
  { height: 431, passed: 143, left: 1 },
])("at height $height the ticket price changes in $left blocks", ({ height, passed, left }) => {
  const state = testState({ grpc: { currentBlockHeight: height } });
  expect(selectors.blocksPassedOnTicketInterval(state)).toBe(passed);
  expect(selectors.blocksNumberToNextTicket(state)).toBe(left);
});

it("estimates the time of future and past blocks", () => {
  // The extra 900 milliseconds show that the result is cut to whole seconds and not rounded up.
  vi.useFakeTimers({ now: 1_700_000_000_900 });
  const state = testState({ grpc: { currentBlockHeight: 1000 } });
  const timeOf = selectors.blockTimestampFromNow(state);
  // Ten blocks of 300 seconds are 3,000 seconds, added for the later block and subtracted for the
  // earlier one.
  expect([timeOf(1010), timeOf(990)]).toEqual([1_700_003_000, 1_699_997_000]);
  vi.advanceTimersByTime(60_000);
  // The state is the same, so the memoized selector has nothing to recompute; the time still moves
  // by 60 seconds because the clock is read when the returned function is called.
  expect(selectors.blockTimestampFromNow(state)(1010)).toBe(1_700_003_060);
  vi.useRealTimers();
});

it("lists each account that pays VSP fees once", () => {
  const at = (host: string, ...accounts: (number | undefined)[]) => ({
    host,
    tickets: accounts.map((commitmentAccount) => ({ commitmentAccount }) as never),
  });
  // Account 0 pays at both hosts and must appear once, without being dropped as a falsy value; the
  // ticket without an account is left out.
  const state = testState({ vsp: { trackedTickets: { a: at("a", 0, 2), b: at("b", 0, undefined) } } });
  // Sorted because the order of the accounts is not part of the check.
  expect(selectors.getVSPTrackedTicketsCommitAccounts(state).sort()).toEqual([0, 2]);
});

it("shows the auto-buyer's minimum balance in coins, also a balance of zero", () => {
  const balance = (balanceToMaintain?: number) =>
    selectors.buyerBalanceToMaintain(testState({ vsp: { balanceToMaintain } }));
  expect(balance(250_000_000)).toEqual({ atomValue: 250_000_000, value: 2.5 });
  // Zero is a valid setting and must stay distinct from undefined, which means that none is set.
  expect(balance(0)).toEqual({ atomValue: 0, value: 0 });
  expect(balance()).toBeUndefined();
});

// Each of the first three rows turns on one activity alone, which must suffice; the last has none.
it.each([
  { running: { control: { purchaseTicketsRequestAttempt: true } }, indicator: true },
  { running: { vsp: { ticketAutoBuyerRunning: true } }, indicator: true },
  { running: { grpc: { accountMixerRunning: true } }, indicator: true },
  { running: {}, indicator: false },
])("keeps the application open while one of these runs: $running", ({ running, indicator }) => {
  expect(selectors.getRunningIndicator(testState(running))).toBe(indicator);
});
