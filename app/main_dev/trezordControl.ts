/** Starts and stops the hardware-wallet bridge. */
import { closeTrezord, GetTrezordPID, launchTrezord, needsUdevRules } from "./launch.ts";
import { log, logAndThrow } from "./logging.ts";

export const needUdevRules = (): { needs: boolean } => ({ needs: needsUdevRules() });

export const startTrezord = async (): Promise<{ wasRunning: true } | string> => {
  const pid = GetTrezordPID();
  if (pid) {
    log("info", `Skipping restart of trezord-go as it is already running ${pid}`);
    return { wasRunning: true };
  }
  return launchTrezord().catch(logAndThrow("error launching trezord-go"));
};

export const stopTrezord = (): boolean => closeTrezord();
