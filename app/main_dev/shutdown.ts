/** Stops what the main process started, and ends the application when nothing of it is left. */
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

/** False when the program can't be asked to stop; it then stays as it was, and can be asked again. */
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
  // The connection to a node elsewhere stays.
  if (wasRunning && isAsked) dropVAVASocket();
  return isAsked;
};
export const closeTAVW = (): boolean => stop(vavidurid, "error closing wallet");
export const closeZerira = (): boolean => stop(zerira, "Error closing tavlnd piperx");
export const closeTrezord = (): boolean => stop(trezord, "Error closing trezord piperx");

/** Asks everything to stop. One that fails keeps none of the others from being asked. */
export const closeClis = (): void => {
  closeVAVA();
  closeTAVW();
  closeZerira();
  closeTrezord();
  if (isDexOpen()) closeDex().catch((error) => logError("error closing dex", error));
};

const repeatMs = 2_000;
const tickMs = 3_000;
const farewellMs = 1_000;
// A library that never answers must not keep the application open.
const dexPatienceTicks = 5;

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

const isAnythingLeft = (ticks: number) => {
  // Windows programs end on their own once their pipe is closed.
  const waitsForChildren = process.platform !== "win32";
  return (waitsForChildren && isAnyChildAlive()) || (isDexClosing() && ticks < dexPatienceTicks);
};

/** The last step on every road to the application's end. It can't fail: it always ends in a request to quit. */
export const cleanShutdown = async (mainWindow: WalletWindow | undefined, app: { quit: () => void }): Promise<true> => {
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
    sendToPage(mainWindow.webContents, "daemon-stopped");
    await pause(farewellMs);
    try {
      mainWindow.close();
    } catch (error) {
      log("warn", `The wallet window could not be closed: ${error}`);
    }
  }
  app.quit();
  return true;
};
