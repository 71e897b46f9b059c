import { useEffect, useState } from "react";
import { getDexLogs } from "#app/actions/DaemonActions.ts";
import { useDispatch } from "#app/store/react.ts";

const REFRESH_MS = 2000;

/** The end of the client's log, updated while the page is shown. */
export const useDexLogs = (): string => {
  const dispatch = useDispatch();
  const [log, setLog] = useState("");
  useEffect(() => {
    const refresh = async () => {
      try {
        const text = await dispatch(getDexLogs());
        // there is no log before the client's first output
        if (typeof text === "string") setLog(text);
      } catch (error) {
        console.error("Error reading the DEX log", error);
      }
    };
    void refresh();
    const timer = setInterval(refresh, REFRESH_MS);
    return () => clearInterval(timer);
  }, [dispatch]);
  return log;
};
