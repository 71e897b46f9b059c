/**
 * Wallets open and close one after the other, and none closes during work that has to be completed, such as a payment
 * that the user has confirmed.
 */
import { wallet } from "#app/bridge.ts";
import { type Command, ofApplication, perSession, type Step } from "#app/store/index.ts";
import { enqueue } from "./enqueue.ts";

/** After this time, the user may close the wallet although the work has not ended. */
const HOLD_TIMEOUT_MS = 20_000;

const holdsOf = perSession(() => new Set<Promise<void>>());

/** Keeps the wallet and the application open until the work has ended, or the user closes them anyway. */
export const holdWalletOpen = (work: Promise<unknown>): Step =>
  ofApplication((_dispatch, _getState, application) => {
    const all = holdsOf(application);
    const release = () => {
      all.delete(hold);
      if (all.size === 0) wallet.holdOpen(false);
    };
    const hold = work.then(release, release);
    all.add(hold);
    wallet.holdOpen(true);
  });

/** Waits for all work that holds the wallet open, but not for ever: for a reload of the page, which would interrupt it. */
export const waitBeforeReload = (): Command =>
  ofApplication(async (_dispatch, _getState, application) => {
    const all = holdsOf(application);
    const workEnds = async () => {
      // again, because a payment is published only after it was signed
      while (all.size > 0) await Promise.all(all);
    };
    await Promise.race([workEnds(), application.pause(HOLD_TIMEOUT_MS)]);
  });

/** Opens or closes a wallet once nothing holds the last one open, and after all earlier changes. */
export const changeWallet = <T>(change: () => Promise<T>): Command<T> =>
  ofApplication((dispatch, _getState, application) =>
    enqueue(application, "wallet changes", async () => {
      if (holdsOf(application).size > 0) await dispatch(waitForHolds);
      return change();
    }),
  );

const waitForHolds: Command = ofApplication(async (dispatch, getState, application) => {
  const all = holdsOf(application);
  let closeAnyway = () => {};
  const forced = new Promise<void>((resolve) => {
    closeAnyway = () => {
      all.clear();
      wallet.holdOpen(false);
      resolve();
    };
  });
  dispatch({ type: "CLOSING_WAITS" });
  // a daemon that has exited will not answer
  const timeoutMs = getState().daemon.walletError ? 0 : HOLD_TIMEOUT_MS;
  const stop = application.after(timeoutMs, () => dispatch({ type: "CLOSING_WAITS", closeAnyway }));
  while (all.size > 0) await Promise.race([forced, ...all]);
  stop();
});
