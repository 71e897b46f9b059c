import { useIntl } from "react-intl";
import { XAxis, YAxis } from "recharts";
import styles from "./Charts.module.css";
import { padding, xAxisStyle, yAxisStyle } from "./Styles.ts";

/** The axes of all charts: days from left to right, values on the right. */
export const Axes = () => {
  const { formatNumber } = useIntl();
  return (
    <>
      <XAxis dataKey="name" tickLine={false} tick={xAxisStyle} className={styles.xAxis} />
      <YAxis
        orientation="right"
        width="auto"
        tickLine={false}
        tick={yAxisStyle}
        padding={padding}
        tickFormatter={(value) => formatNumber(value, { notation: "compact", maximumFractionDigits: 2 })}
        className={styles.yAxis}
      />
    </>
  );
};
