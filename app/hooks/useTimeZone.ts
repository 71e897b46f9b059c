import { useSyncExternalStore } from "react";

const INTERVAL_MS = 60_000;

const subscribe = (look: () => void) => {
  const timer = setInterval(look, INTERVAL_MS);
  document.addEventListener("visibilitychange", look);
  return () => {
    clearInterval(timer);
    document.removeEventListener("visibilitychange", look);
  };
};

const systemTimeZone = () => new Intl.DateTimeFormat().resolvedOptions().timeZone;

/**
 * The system's time zone, which may change while the application runs. All times are formatted for this one: a formatter
 * without a zone would keep that of its creation.
 */
export const useTimeZone = (): string => useSyncExternalStore(subscribe, systemTimeZone);
