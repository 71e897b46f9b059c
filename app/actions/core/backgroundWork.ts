import { WalletClosed } from "#app/store/index.ts";
import { logError } from "./errorLog.ts";

/**
 * Waits for work whose failure must not end its caller: it is logged, and the caller goes on without a result. Only
 * `WalletClosed` is thrown, since it ends the caller too.
 */
export const logFailure = async <T>(work: Promise<T>): Promise<T | undefined> => {
  try {
    return await work;
  } catch (error) {
    if (error instanceof WalletClosed) throw error;
    logError("Failed", error);
    return undefined;
  }
};

/** Starts work that nobody waits for. Its failure is logged. */
export const runInBackground = (work: Promise<unknown>): void => {
  work.catch((error) => logError("Failed in the background", error));
};

/** Waits until all promises have settled, then throws the first failure. */
export const waitForAll = async (work: readonly Promise<unknown>[]): Promise<void> => {
  await Promise.allSettled(work);
  await Promise.all(work);
};
