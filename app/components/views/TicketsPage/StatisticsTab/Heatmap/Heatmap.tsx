import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { TavrelLoading } from "#app/components/indicators/index.ts";
import { LoadingError } from "#app/components/shared/index.ts";
import { useMountEffect } from "#app/hooks/index.ts";
import { useStatistics } from "../hooks/useStatistics.ts";
import styles from "../StatisticsTab.module.css";
import { HeatmapWrapper } from "./HeatmapWrapper.tsx";

/** The tickets' activity by day. It is calculated on each visit; until then, the previous result is shown. */
export const Heatmap = () => {
  const { ticketDataHeatmap, getTicketsHeatmapStats } = useStatistics();
  const load = () => runInBackground(getTicketsHeatmapStats());
  useMountEffect(load);
  if (!ticketDataHeatmap) return <LoadingError reload={load} />;
  if (ticketDataHeatmap.length === 0) return <TavrelLoading className={styles.newLogoAnimation} />;
  return <HeatmapWrapper data={ticketDataHeatmap} />;
};
