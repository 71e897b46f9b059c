import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { TavrelLoading } from "#app/components/indicators/index.ts";
import { LoadingError } from "#app/components/shared/index.ts";
import { useMountEffect } from "#app/hooks/index.ts";
import { useStatistics } from "../hooks/useStatistics.ts";
import styles from "../StatisticsTab.module.css";
import { HeatmapWrapper } from "./HeatmapWrapper.tsx";

/** Worked out anew on each visit; until then it shows what the last one gave. */
export const Heatmap = () => {
  const { ticketDataHeatmap, getTicketsHeatmapStats } = useStatistics();
  const load = () => runInBackground(getTicketsHeatmapStats());
  useMountEffect(load);
  if (!ticketDataHeatmap) return <LoadingError reload={load} />;
  if (ticketDataHeatmap.length === 0) return <TavrelLoading className={styles.newLogoAnimation} />;
  return <HeatmapWrapper data={ticketDataHeatmap} />;
};
