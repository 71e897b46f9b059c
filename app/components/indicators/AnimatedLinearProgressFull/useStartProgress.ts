/*
 * Combines the state of the daemon's start and of the rescan into one object with a percentage and
 * a log line. `progressOf` is a pure function that chooses the running step and gives a share from
 * 0 to 1; the hook multiplies it by 100. The time is passed in as `now`, so the result depends on
 * the arguments alone.
 */
import { useEffect, useState } from "react";
import { useDaemonStartup, useRescan } from "#app/hooks/index.ts";

const LOG_PAUSE_MS = 2000;

type Startup = ReturnType<typeof useDaemonStartup>;
/**
 * All fields are optional, since before a step begins its figures are missing.
 */
type Known = Partial<
  Pick<
    Startup,
    | "getDaemonSynced"
    | "getCurrentBlockCount"
    | "getNeededBlocks"
    | "syncRescanAttempt"
    | "syncFetchHeadersFirstHeaderTime"
    | "syncFetchHeadersLastHeaderTime"
  > &
    Pick<ReturnType<typeof useRescan>, "rescanStartBlock" | "rescanCurrentBlock" | "rescanEndBlock">
>;

/** From 0 to 1, also while the total is not known yet. */
const share = (from: number, reached: number, to: number) =>
  to > from ? Math.min(Math.max((reached - from) / (to - from), 0), 1) : 0;

/**
 * The progress of the first running step: the node's blocks, the wallet's rescan, or its headers, measured by their
 * time.
 */
export const progressOf = (known: Known, min: number, now: number): number => {
  const { getCurrentBlockCount: blocks, syncFetchHeadersLastHeaderTime: last } = known;
  // With `min` 100, 150 blocks reached and 300 needed, the share is 50 / 200 = 0.25. An unknown
  // total becomes 0, for which `share` gives 0 instead of dividing.
  if (!known.getDaemonSynced && blocks) return share(min, blocks, known.getNeededBlocks ?? 0);
  if (known.syncRescanAttempt && known.rescanCurrentBlock) {
    return share(known.rescanStartBlock ?? 0, known.rescanCurrentBlock, known.rescanEndBlock ?? 0);
  }
  // The number of headers to come is unknown, so time stands in for it: if the first header is 40
  // days old and the last one 10, the share is 30 / 40 = 0.75.
  const first = known.syncFetchHeadersFirstHeaderTime;
  return first && last ? share(first.getTime(), last.getTime(), now) : 0;
};

/** The newest log line of the daemon that is starting, read every two seconds. */
const useLogLine = (read?: () => Promise<string> | string): string => {
  const [line, setLine] = useState("");
  useEffect(() => {
    if (!read) return;
    // The first line appears after one pause, not at once.
    const timer = setInterval(async () => {
      try {
        setLine(await read());
      } catch (error) {
        // A failed read keeps the previous line, and the timer tries again.
        console.error(error);
      }
    }, LOG_PAUSE_MS);
    // Runs when the source changes or goes away, so that the node's last line does not stay under
    // the wallet's step.
    return () => {
      clearInterval(timer);
      setLine("");
    };
  }, [read]);
  return line;
};

export const useStartProgress = (min: number, hasLog: boolean) => {
  const startup = useDaemonStartup();
  const rescan = useRescan();
  const { selectedWalletSelector: selectedWallet, getDaemonSynced: isDaemonSynced } = startup;
  const readNode = isDaemonSynced ? undefined : startup.onGetVavaLogs;
  // A selected wallet's log goes before the node's, and a synchronised node is not read at all.
  // The effect restarts whenever this function changes its identity.
  const logLine = useLogLine(hasLog ? (selectedWallet ? startup.getVaviduridLogs : readNode) : undefined);
  return {
    ...startup,
    ...rescan,
    selectedWallet,
    isDaemonSynced,
    logLine,
    percent: 100 * progressOf({ ...startup, ...rescan }, min, Date.now()),
  };
};
