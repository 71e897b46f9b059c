import { useEffect, useReducer } from "react";

/** Often, because a longer timer would be late after the computer was asleep. */
const CHECK_MS = 1000;

/** Whether a time, in milliseconds, has passed. Renders again when it has. */
export const useIsPast = (timeMs: number | undefined): boolean => {
  const [, look] = useReducer((times: number) => times + 1, 0);
  const isPast = timeMs !== undefined && timeMs < Date.now();
  useEffect(() => {
    if (timeMs === undefined || isPast) return;
    const timer = setInterval(() => timeMs < Date.now() && look(), CHECK_MS);
    return () => clearInterval(timer);
  }, [timeMs, isPast]);
  return isPast;
};
