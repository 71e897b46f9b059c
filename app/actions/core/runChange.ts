/**
 * Runs a change whose answer can be lost: a daemon may make the change although the connection breaks before it can
 * answer. Reporting that as a failure would do harm, since the user would try again and pay twice, for example. So
 * without an answer, `readOutcome` finds out whether the change was made:
 *
 *     const { accountNumber } = await runChange(
 *       session,
 *       () => wallet.getNextAccount(service, passphrase, name),
 *       async () => (await readAccounts()).find(({ accountName }) => accountName === name),
 *     );
 */
import { CHANGE_NOT_MADE, OUTCOME_OPEN } from "#app/constants/messages.ts";
import { hasReason } from "#app/helpers/errors.ts";
import { type Session, type Stop, WalletClosed } from "#app/store/index.ts";

/** After this time without an answer, the outcome is read at intervals. A slow daemon's answer still counts. */
const SILENCE_MS = 60_000;
const PAUSE_MS = 2000;
/** The number of attempts to read the outcome, for a daemon that is starting again. */
const TRIES = 15;
/** How often the outcome must be missing: a daemon that lost its caller may still be at work. */
const DENIALS = 3;

/** Its text is shown to the user, so it has no prefix. */
class ChangeFailure extends Error {
  override toString(): string {
    return this.message;
  }
}

/**
 * Resolves with the answer or, if that was lost, with the result of `readOutcome`, which returns undefined if the change
 * was not made. Rejects with `OUTCOME_OPEN` (see `hasReason`) if that can't be read either; after any other error, the
 * change was not made.
 */
export const runChange = async <T>(
  session: Session,
  change: () => Promise<T>,
  readOutcome: () => Promise<T | undefined>,
): Promise<T> => {
  let stopReading: Stop | undefined;
  const foundInSilence = new Promise<T>((resolve) => {
    stopReading = session.every(SILENCE_MS, async () => {
      const found = await readOutcome().catch(() => undefined);
      if (found !== undefined) resolve(found);
    });
  });
  try {
    return await Promise.race([change(), foundInSilence]);
  } catch (error) {
    if (!hasReason(error, "ANSWER_LOST")) throw error;
  } finally {
    stopReading?.();
  }
  return findOutcome(session, readOutcome);
};

const findOutcome = async <T>(session: Session, readOutcome: () => Promise<T | undefined>): Promise<T> => {
  for (let tries = 1, denials = 0; tries <= TRIES; tries++) {
    if (tries > 1) await session.pause(PAUSE_MS);
    try {
      const found = await readOutcome();
      if (found !== undefined) return found;
      denials += 1;
    } catch (error) {
      if (error instanceof WalletClosed) throw error;
    }
    if (denials === DENIALS) throw new ChangeFailure(CHANGE_NOT_MADE);
  }
  throw new ChangeFailure(OUTCOME_OPEN);
};
