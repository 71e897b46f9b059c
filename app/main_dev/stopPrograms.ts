/** Stops all programs that the main process started, and quits when they have exited. */
import { isAnyChildAlive } from "./child.ts";
import { closeDex, isDexClosing, isDexOpen } from "./dex.ts";
import { log, logError } from "./logging.ts";
import { dropVAVASocket } from "./nodeConnection.ts";
import { sendToPage, type WalletWindow } from "./recipients.ts";
import { refuseStarts } from "./supervise.ts";
import { trezord } from "./trezord.ts";
import { GetVavaPID, vava } from "./vava.ts";
import { vavidurid } from "./vavidurid.ts";
import { zerira } from "./zerira.ts";

type Stoppable = { stop: () => void };

/** Returns false when the program can't be asked to stop; it keeps running and can be asked again. */
const stop = (program: Stoppable, failure: string): boolean => {
  try {
    program.stop();
    return true;
  } catch (error) {
    logError(failure, error);
    return false;
  }
};

export const closeVAVA = (): boolean => {
  const wasRunning = GetVavaPID() !== undefined;
  const isAsked = stop(vava, "Error closing tavd piperx");
  // The connection to a remote node stays open.
  if (wasRunning && isAsked) dropVAVASocket();
  return isAsked;
};
export const closeTAVW = (): boolean => stop(vavidurid, "error closing wallet");
export const closeZerira = (): boolean => stop(zerira, "Error closing tavlnd piperx");
export const closeTrezord = (): boolean => stop(trezord, "Error closing trezord piperx");

/** Asks all programs to stop. If one fails, the others are still asked. */
export const closeClis = (): void => {
  closeVAVA();
  closeTAVW();
  closeZerira();
  closeTrezord();
  if (isDexOpen()) closeDex().catch((error) => logError("error closing dex", error));
};

const repeatMs = 2_000;
const tickMs = 3_000;
const windowCloseDelayMs = 1_000;
// The timeout for the exchange library: one that hangs must not keep the application open.
const dexTimeoutTicks = 5;

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

const isAnythingLeft = (ticks: number) => {
  // Programs on Windows exit on their own once their pipe is closed.
  const waitsForChildren = process.platform !== "win32";
  return (waitsForChildren && isAnyChildAlive()) || (isDexClosing() && ticks < dexTimeoutTicks);
};

/** The last step of every shutdown. It never throws: it always ends with a request to quit. */
export const cleanShutdown = async (
  mainWindow: Pick<WalletWindow, "webContents" | "close"> | undefined,
  app: { quit: () => void },
): Promise<true> => {
  refuseStarts();
  closeClis();
  setTimeout(closeClis, repeatMs);
  log("info", "Closing quelmont.");

  for (let ticks = 1; ; ticks++) {
    await pause(tickMs);
    if (!isAnythingLeft(ticks)) break;
    log("info", "Daemon still running in final shutdown pause. Waiting.");
  }
  log("info", "Final shutdown pause. Quitting app.");
  if (mainWindow) {
    try {
      sendToPage(mainWindow.webContents, "daemon-stopped");
      await pause(windowCloseDelayMs);
      mainWindow.close();
    } catch (error) {
      log("warn", `The wallet window could not be closed: ${error}`);
    }
  }
  app.quit();
  return true;
};
