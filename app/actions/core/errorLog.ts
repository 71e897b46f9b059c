/** Writes the page's errors to the application log. Each error is written once, however many places report it. */
import { wallet } from "#app/bridge.ts";
import { errorReport } from "#app/helpers/errors.ts";
import { onConsoleError, onUncaughtError } from "#app/helpers/uncaughtErrors.ts";
import { WalletClosed } from "#app/store/index.ts";

const write = (text: string): void => {
  try {
    wallet.log("error", text);
  } catch {
    // while the page unloads, the bridge disappears first
  }
};

const written = new WeakSet<object>();

/** `what` says what failed; `isTraced` adds the stack trace. */
export const logError = (what: string, error: unknown, isTraced?: boolean): void => {
  if (error instanceof WalletClosed) return;
  if (typeof error === "object" && error !== null) {
    if (written.has(error)) return;
    written.add(error);
  }
  write(`${what}: ${errorReport(error, isTraced)}`);
};

/** Also logs unhandled errors and rejections, and errors written to the console. */
export const logUncaughtErrors = (): void => {
  onUncaughtError((what, error) => logError(what, error, true));
  onConsoleError(write);
};
