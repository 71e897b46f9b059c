/*
 * Reads the totals and the chart's data from the store through useStatistics. The two come from
 * different selectors: the totals from the daily balances, the chart from the stake rewards.
 */
import { StakeRewardsChart } from "#app/components/charts/index.ts";
import { Balance } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import { useStatistics } from "../hooks/useStatistics.ts";
import { Indicators } from "./Indicators.tsx";

/** The total stake, rewards and fees, and a chart of the last days. */
export const StakeRewardsChartPage = () => {
  const { dailyBalancesStats, stakeRewardsStats } = useStatistics();
  // The totals are those of the last entry, not a sum over the entries. An empty list gives
  // undefined, and the page then says that there is no data.
  const last = dailyBalancesStats.at(-1)?.series;
  if (!last) return <T id="mytickets.statistics.noData" m="No data" />;
  const amount = (atoms: number) => <Balance flat bold={false} amount={atoms} />;
  return (
    <>
      <Indicators
        title={<T id="mytickets.statistics.stakerewards.title" m="Stake Rewards" />}
        rows={[
          [
            <T key="stake" id="mytickets.statistics.stakerewards.totalStake" m="Total Stake:" />,
            amount(last.totalStake),
          ],
          [
            <T key="reward" id="mytickets.statistics.stakerewards.totalReward" m="Total Reward:" />,
            amount(last.stakeRewards),
          ],
          [<T key="fees" id="mytickets.statistics.stakerewards.totalFees" m="Total Fees" />, amount(last.stakeFees)],
        ]}
      />
      <StakeRewardsChart data={stakeRewardsStats} />
    </>
  );
};
