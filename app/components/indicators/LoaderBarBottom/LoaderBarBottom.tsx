/*
 * Turns the node's block counts into a bar from 0 to the needed blocks, with the counts and, if
 * known, the estimated end beside it. It keeps no state; everything follows from the props.
 */
import { FormattedRelative } from "#app/components/shared/FormattedRelative/index.ts";
import { T } from "#app/i18n/T.tsx";
import { LinearProgressSmall } from "../LinearProgress/LinearProgressSmall.tsx";
import styles from "./LoaderBarBottom.module.css";

type Props = {
  getCurrentBlockCount?: number | null;
  getNeededBlocks?: number | null;
  /** In seconds. */
  getEstimatedTimeLeft?: number | null;
  getDaemonSynced?: boolean;
};

/** A thin bar at the bottom of the window while the node downloads the chain. */
export const LoaderBarBottom = ({
  getCurrentBlockCount: blocks,
  getNeededBlocks: needed,
  getEstimatedTimeLeft: secondsLeft,
  getDaemonSynced,
}: Props) => {
  // An empty element is rendered until both counts are known and above 0, and again once the node
  // is synchronised. This also keeps the bar from dividing by zero.
  if (!blocks || !needed || getDaemonSynced) return <div />;
  // 0 seconds is a valid estimate, so the type is tested; null and undefined hide the sentence but
  // not the counts.
  const isEstimated = typeof secondsLeft === "number";
  return (
    <div className={styles.barBottom}>
      <div className={styles.barEstimation}>
        {isEstimated && (
          <T id="getStarted.chainLoading.syncEstimation.small" m="Loading Tavrel blockchain, completion estimated" />
        )}
        <span className={styles.bold}>
          {" "}
          {isEstimated && <FormattedRelative value={new Date(Date.now() + secondsLeft * 1000)} />} ({blocks} / {needed})
        </span>
      </div>
      <LinearProgressSmall min={0} max={needed} value={blocks} />
    </div>
  );
};
