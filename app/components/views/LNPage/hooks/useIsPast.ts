import { useEffect, useReducer } from "react";

/** The longest time that a timer can wait; one that is set for longer fires at once. */
const MAX_TIMEOUT_MS = 2 ** 31 - 1;

/** Whether a time has passed, in milliseconds; what is drawn changes a second after it has. */
export const useIsPast = (timeMs: number | undefined): boolean => {
  const [looks, look] = useReducer((times: number) => times + 1, 0);
  const isPast = timeMs !== undefined && timeMs < Date.now();
  // biome-ignore lint/correctness/useExhaustiveDependencies: after a look that came too early, the next one is due
  useEffect(() => {
    if (timeMs === undefined || isPast) return;
    const timer = setTimeout(look, Math.min(timeMs - Date.now() + 1000, MAX_TIMEOUT_MS));
    return () => clearTimeout(timer);
  }, [timeMs, isPast, looks]);
  return isPast;
};
