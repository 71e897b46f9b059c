import { useEffect, useState } from "react";

/** The longest time that a timer can wait; one that is set for longer fires at once. */
const MAX_TIMEOUT_MS = 2 ** 31 - 1;

/** Whether a time has passed, in milliseconds; what is drawn changes a second after it has. */
export const useIsPast = (timeMs: number | undefined): boolean => {
  const [now, setNow] = useState(Date.now);
  const isPast = timeMs !== undefined && timeMs < Math.max(now, Date.now());
  useEffect(() => {
    if (timeMs === undefined || isPast) return;
    const timer = setTimeout(() => setNow(Date.now()), Math.min(timeMs - now + 1000, MAX_TIMEOUT_MS));
    return () => clearTimeout(timer);
  }, [timeMs, isPast, now]);
  return isPast;
};
