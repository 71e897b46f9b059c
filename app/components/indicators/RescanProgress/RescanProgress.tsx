/*
 * Shows a rescan as a fraction of blocks and as a percentage, between the button that requests a
 * rescan and the one that cancels it. All values and both callbacks come from `useRescan`, so no
 * props are needed. There is no check for a running rescan here; whoever renders this decides when
 * it is visible.
 */
import { RescanButton } from "#app/components/buttons/RescanButton/RescanButton.tsx";
import { RescanCancelButton } from "#app/components/buttons/RescanButton/RescanCancelButton.tsx";
import { useRescan } from "#app/hooks/useRescan.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./RescanProgress.module.css";

/** The progress of the running rescan, and a button to cancel it. */
export const RescanProgress = () => {
  // The percentage is on a scale to 100, but the percent format expects a fraction: 42 is divided
  // to 0.42 and displayed as 42%.
  const { rescanRequest, rescanCurrentBlock, rescanEndBlock, rescanPercentFinished, rescanAttempt, rescanCancel } =
    useRescan();
  return (
    <div className={styles.rescanProgressArea}>
      <RescanButton rescanRequest={rescanRequest} rescanAttempt={rescanAttempt} />
      <span>
        <T
          id="rescan.rescanning"
          m="Rescanning {blockProgress} ({progressPercent})"
          values={{
            blockProgress: (
              <span className={styles.rescanProgressFraction}>{`${rescanCurrentBlock}/${rescanEndBlock}`}</span>
            ),
            progressPercent: (
              <span className={styles.rescanProgressPercent}>
                <T
                  id="rescan.progressPercent"
                  m="{progress, number, percent}"
                  values={{ progress: Number(rescanPercentFinished) / 100 }}
                />
              </span>
            ),
          }}
        />
      </span>
      <div className={styles.rescanCancelButtonArea}>
        <RescanCancelButton rescanRequest={rescanRequest} rescanCancel={rescanCancel} />
      </div>
    </div>
  );
};
