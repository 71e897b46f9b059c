import { useEffect, useReducer } from "react";

/** The longest delay of a timer; a longer one would fire immediately. */
const MAX_TIMEOUT_MS = 2 ** 31 - 1;

/** Whether a time, in milliseconds, has passed. Renders again one second after it. */
export const useIsPast = (timeMs: number | undefined): boolean => {
  const [looks, look] = useReducer((times: number) => times + 1, 0);
  const isPast = timeMs !== undefined && timeMs < Date.now();
  // biome-ignore lint/correctness/useExhaustiveDependencies: `looks` starts another timer if the last one was too short
  useEffect(() => {
    if (timeMs === undefined || isPast) return;
    const timer = setTimeout(look, Math.min(timeMs - Date.now() + 1000, MAX_TIMEOUT_MS));
    return () => clearTimeout(timer);
  }, [timeMs, isPast, looks]);
  return isPast;
};
