import { VoteTimeChart } from "#app/components/charts/index.ts";
import { T } from "#app/i18n/T.tsx";
import { useStatistics } from "../hooks/useStatistics.ts";
import { Indicators } from "./Indicators.tsx";

const Days = ({ id, value }: { id: string; value: number }) => (
  <T
    id={id}
    m="{value, plural, =0 {in the same day} one { within one day} other {within # days} }"
    values={{ value }}
  />
);

/** How long the tickets waited for their votes. */
export const VoteTimeChartPage = () => {
  const { voteTimeStats, averageVoteTime, medianVoteTime, ninetyFifthPercentileVoteTime } = useStatistics();
  if (!voteTimeStats) return null;
  return (
    <>
      <Indicators
        title={<T id="mytickets.statistics.votetime.title" m="Vote Time" />}
        rows={[
          [
            <T key="average" id="mytickets.statistics.votetime.average.label" m="Average vote time:" />,
            <Days key="average" id="mytickets.statistics.votetime.average.value" value={averageVoteTime} />,
          ],
          [
            <T key="median" id="mytickets.statistics.votetime.median.label" m="Median vote time:" />,
            <Days key="median" id="mytickets.statistics.votetime.median.value" value={medianVoteTime} />,
          ],
          [
            <T key="95" id="mytickets.statistics.votetime.ninetyfifthpercentile.label" m="95% of tickets voted:" />,
            <Days
              key="95"
              id="mytickets.statistics.votetime.ninetyfifthpercentile.value"
              value={ninetyFifthPercentileVoteTime}
            />,
          ],
        ]}
      />
      <VoteTimeChart data={voteTimeStats} />
    </>
  );
};
