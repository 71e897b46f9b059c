/**
 * The application's last steps, however it exits: no started program may keep running, and the log must be complete.
 */
import type { App } from "electron";
import { errorReport } from "#app/helpers/errors.ts";
import { closeDex, isDexOpen } from "./dex.ts";
import { exitDuringCall, isCallingDEX } from "./libtradec.ts";
import type { Logger } from "./logging.ts";
import { closeClis } from "./stopPrograms.ts";

/**
 * The timeout for the exchange library, which writes its database while it shuts down: a library that hangs must not keep
 * the application open.
 */
const DEX_TIMEOUT_MS = 10_000;

const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms).unref());

/** How long quitting waits for the wallet page's work. A second request to quit ends the application at once. */
const HOLD_TIMEOUT_MS = 20_000;

let isHeld = false;
let onRelease = () => {};

/** Called by the wallet page when work begins that must not be interrupted, and when it has ended. */
export const holdOpen = (isNeeded: boolean): void => {
  isHeld = isNeeded;
  if (!isHeld) onRelease();
};

export const prepareExit = (
  app: Pick<App, "on" | "exit">,
  logger: Logger,
  /** Asks everything to stop, without waiting for it. */
  shutDown: () => unknown,
): void => {
  let isExiting = false;

  const exit = async (code: number) => {
    if (isExiting) return;
    isExiting = true;
    try {
      if (isDexOpen()) await Promise.race([closeDex().catch(() => {}), pause(DEX_TIMEOUT_MS)]);
      await logger.close();
    } catch (error) {
      console.error("Error closing log file:", error);
    }
    if (isCallingDEX()) exitDuringCall(code);
    else app.exit(code);
  };

  const quit = () => {
    if (isExiting) return;
    logger.log("info", "Caught before-quit. Set quelmont as was closed");
    shutDown();
    void exit(0);
  };

  let isWaiting = false;
  app.on("before-quit", (event) => {
    event.preventDefault();
    if (!isHeld || isWaiting) return quit();
    isWaiting = true;
    logger.log("info", "Quitting waits for a payment or another change that is under way.");
    onRelease = quit;
    setTimeout(quit, HOLD_TIMEOUT_MS);
  });

  // With `--debug`, the log is also printed. If errors were not handled here, a closed terminal would cause one uncaught
  // exception after the other, and the application would never exit.
  for (const stream of [process.stdout, process.stderr]) stream.on("error", () => {});
  process.on("uncaughtException", (fault) => {
    console.error(fault);
    logger.log("error", `UNCAUGHT EXCEPTION: ${errorReport(fault, true)}`);
    closeClis();
    void exit(1);
  });
  // An unhandled rejection is a bug, but no reason to close the user's wallet.
  process.on("unhandledRejection", (reason) => {
    logger.log("error", `UNHANDLED REJECTION: ${errorReport(reason, true)}`);
  });
};
