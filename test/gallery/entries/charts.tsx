/*
 * Draws each chart from numbers computed when the module loads, without randomness, so the
 * pictures can be compared between runs.
 */
import {
  BalanceChart,
  StakeRewardsChart,
  TicketChart,
  TransactionChart,
  VoteTimeChart,
} from "#app/components/charts/index.ts";
import { Sample } from "#test/gallery/Sample.tsx";

/** Fifteen days of a value that rises and falls. */
const days = Array.from({ length: 15 }, (_, day) => {
  // Moves the sine from -1..1 to 0..1. On day 0 it is 0.5, so available starts at 40 + 60 * 0.5 =
  // 70 and stays between 40 and 100.
  const wave = (step: number) => (Math.sin(day * step) + 1) / 2;
  // Months count from zero, so 10 is November, and days past its end roll over: the last one, 20 +
  // 14, is December 4.
  return {
    time: new Date(2026, 10, 20 + day),
    available: 40 + 60 * wave(0.5),
    locked: 30 + 20 * wave(0.9),
    sent: -20 * wave(1.3),
    received: 25 * wave(0.7),
    voted: 12 * wave(1.1),
    revoked: day === 7 ? 6 : 0,
    ticket: 10 * wave(0.8),
    stakeRewardPerc: 0.01 + 0.02 * wave(0.6),
    stakeFeesPerc: 0.002 * wave(1.7),
  };
});

/**
 * The position in the list becomes daysToVote: the 17 at index 3 means 17 votes after three days.
 */
const voteTimes = {
  data: [4, 9, 14, 17, 12, 10, 7, 8, 5, 3, 4, 2, 0, 1, 1].map((count, daysToVote) => ({
    series: { daysToVote, count },
  })),
};

export const title = "Charts";

export default () => (
  <>
    <Sample title="BalanceChart">
      <BalanceChart data={days} />
    </Sample>
    <Sample title="TicketChart">
      <TicketChart data={days} />
    </Sample>
    <Sample title="TransactionChart">
      <TransactionChart data={days} />
    </Sample>
    <Sample title="StakeRewardsChart">
      <StakeRewardsChart data={days} />
    </Sample>
    <Sample title="VoteTimeChart">
      <VoteTimeChart data={voteTimes} />
    </Sample>
    <Sample title="Without data">
      <BalanceChart data={[]} />
    </Sample>
  </>
);
