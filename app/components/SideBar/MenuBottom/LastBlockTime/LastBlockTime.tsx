/*
 * Shows the age of the newest block, as fixed words during its first minute and as a relative time
 * afterwards.
 */
import { useEffect, useState } from "react";
import { FormattedRelative } from "#app/components/shared/FormattedRelative/FormattedRelative.tsx";
import { T } from "#app/i18n/T.tsx";

const RECENT_MS = 60_000;

/** Whether the newest block is less than a minute old; updates itself after that minute. */
const useLastBlockTime = (timestamp?: number | null) => {
  // The timestamp is in seconds and Date takes milliseconds. A missing or zero timestamp gives
  // null, and then nothing is drawn, not even the comma.
  const lastBlockDate = timestamp ? new Date(timestamp * 1000) : null;
  const ageMs = lastBlockDate ? Date.now() - lastBlockDate.getTime() : 0;
  const [, redraw] = useState(0);
  useEffect(() => {
    if (!timestamp) return;
    // For a block 45 seconds old this gives 15,000 ms; when the timer fires, the age has reached
    // 60,000 and no longer counts as recent.
    const remainingMs = timestamp * 1000 + RECENT_MS - Date.now();
    if (remainingMs <= 0) return;
    // The timestamp serves as a value that differs from the state before it; setting an equal one
    // would not redraw.
    const timer = setTimeout(() => redraw(timestamp), remainingMs);
    return () => clearTimeout(timer);
  }, [timestamp]);
  return { lastBlockDate, lastBlockIsRecent: ageMs < RECENT_MS };
};

export const LastBlockTime = ({ lastBlockTimestamp }: { lastBlockTimestamp?: number | null }) => {
  const { lastBlockDate, lastBlockIsRecent } = useLastBlockTime(lastBlockTimestamp);
  if (!lastBlockDate) return null;
  return (
    <>
      {", "}
      {lastBlockIsRecent ? (
        <T id="sidebar.lastBlockIsRecent" m="seconds ago" />
      ) : (
        <FormattedRelative value={lastBlockDate} updateInterval={1000} />
      )}
    </>
  );
};
