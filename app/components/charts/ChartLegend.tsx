/*
 * Lists the amounts of the hovered day in the tooltip of `DailyBars`.
 */
import type { TooltipContentProps } from "recharts";
import { Balance } from "#app/components/shared/Balance/index.ts";
import styles from "./Charts.module.css";
import { TooltipBox } from "./TooltipBox.tsx";
import { useChart } from "./useChart.ts";

/** The amounts of one day. */
export const ChartLegend = ({ payload }: Pick<TooltipContentProps, "payload">) => {
  const { unitDivisor } = useChart();
  const heading = payload[0]?.payload.legendName;
  // An empty payload has no heading, so nothing is drawn.
  if (!heading) return null;
  // Rounding removes floating-point errors: with a divisor of 100, 0.29 gives 28.999999999999996
  // and becomes 29.
  const lines = payload.map(({ name, value, fill }) => ({
    name: String(name),
    color: fill,
    text: (
      <>
        {name}:{/* atoms again: the charts' points are amounts in the display unit */}
        <Balance amount={Math.round(Number(value) * unitDivisor)} flat classNameWrapper={styles.chartTooltipValue} />
      </>
    ),
  }));
  return <TooltipBox heading={heading} lines={lines} />;
};
