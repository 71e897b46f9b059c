/** Repeats failed requests for figures that the user must not mistake for 0, such as balances. */
import { retry } from "es-toolkit";
import { type Session, WalletClosed } from "#app/store/index.ts";
import { logFailure, runInBackground } from "./backgroundWork.ts";

const PAUSE_MS = 3000;

/** Repeats a request until it succeeds, the wallet closes or the retries are used up. */
export const retryInWallet = <T>(request: () => Promise<T>, retries = Number.POSITIVE_INFINITY): Promise<T> =>
  retry(request, { retries, delay: PAUSE_MS, shouldRetry: (error) => !(error instanceof WalletClosed) });

/** Waits for a request's first answer only. If it fails, it is repeated in the background, once for each name. */
export const retryInBackground = async (session: Session, name: string, request: () => Promise<unknown>) => {
  if (await logFailure(request().then(() => true))) return;
  runInBackground(session.once(name, () => session.pause(PAUSE_MS).then(() => retryInWallet(request))));
};
