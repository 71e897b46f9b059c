import { WalletClosed } from "#app/store/index.ts";

/**
 * Waits for work whose failure was announced already, so that the caller goes on. Only the wallet's end is raised: it
 * ends the caller too.
 */
export const logFailure = async <T>(work: Promise<T>): Promise<T | undefined> => {
  try {
    return await work;
  } catch (error) {
    if (error instanceof WalletClosed) throw error;
    return undefined;
  }
};

/** Lets work go on by itself. Whatever it fails with, it tells in its own actions. */
export const runInBackground = (work: Promise<unknown>): void => {
  work.catch(() => {});
};
