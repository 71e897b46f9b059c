import { WalletClosed } from "#app/store/index.ts";

/**
 * Waits for work whose failure was announced already, so that the caller goes on. Only the wallet's end is raised: it
 * ends the caller too.
 */
export const reported = async <T>(work: Promise<T>): Promise<T | undefined> => {
  try {
    return await work;
  } catch (error) {
    if (error instanceof WalletClosed) throw error;
    return undefined;
  }
};

/** Leaves work to itself whose failure it announces itself. */
export const unattended = (work: Promise<unknown>): void => {
  work.catch(() => {});
};
