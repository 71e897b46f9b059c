/*
 * Shows the average, median and 95th percentile of the vote time beside the chart. useStatistics
 * reads them from the store, and each goes as value into the same plural message. In English 0
 * gives "in the same day", 1 gives "within one day" and 3 gives "within 3 days", as # stands for
 * the number.
 */
import { VoteTimeChart } from "#app/components/charts/index.ts";
import { T } from "#app/i18n/T.tsx";
import { useStatistics } from "../hooks/useStatistics.ts";
import { Indicators } from "./Indicators.tsx";

// Only literal message ids are collected for translation, so each use of this text below has its own.
const WITHIN_DAYS = "{value, plural, =0 {in the same day} one { within one day } other {within # days} }";

/** How long the tickets waited for their votes. */
export const VoteTimeChartPage = () => {
  const { voteTimeStats, averageVoteTime, medianVoteTime, ninetyFifthPercentileVoteTime } = useStatistics();
  // The address can name this view before the figures exist, for instance when the calculation
  // failed, and StatisticsTab then still draws it. Returning null keeps the chart from being drawn
  // without data.
  if (!voteTimeStats) return null;
  return (
    <>
      <Indicators
        title={<T id="mytickets.statistics.votetime.title" m="Vote Time" />}
        rows={[
          [
            <T key="average" id="mytickets.statistics.votetime.average.label" m="Average vote time:" />,
            <T
              key="average"
              id="mytickets.statistics.votetime.average.value"
              m={WITHIN_DAYS}
              values={{ value: averageVoteTime }}
            />,
          ],
          [
            <T key="median" id="mytickets.statistics.votetime.median.label" m="Median vote time:" />,
            <T
              key="median"
              id="mytickets.statistics.votetime.median.value"
              m={WITHIN_DAYS}
              values={{ value: medianVoteTime }}
            />,
          ],
          [
            <T key="95" id="mytickets.statistics.votetime.ninetyfifthpercentile.label" m="95% of tickets voted:" />,
            <T
              key="95"
              id="mytickets.statistics.votetime.ninetyfifthpercentile.value"
              m={WITHIN_DAYS}
              values={{ value: ninetyFifthPercentileVoteTime }}
            />,
          ],
        ]}
      />
      <VoteTimeChart data={voteTimeStats} />
    </>
  );
};
