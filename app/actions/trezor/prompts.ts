/**
 * A Trezor's questions to its user: a prompt opens shortly after the question, and closes when its call ends. The
 * answers go to the device alone, never into the store.
 */
import type { TrezorConnect } from "#app/middleware/trezor/interface.ts";
import type { Session, Step, Stop } from "#app/store/index.ts";

const PROMPT_DELAY_MS = 2000;

const waiting = new WeakMap<TrezorConnect, Stop>();

export const promptLater = (library: TrezorConnect, session: Session, open: () => void): void => {
  waiting.set(library, session.after(PROMPT_DELAY_MS, open));
};

/** Prevents the prompt of a finished call from opening. */
export const dropPrompt = (library: TrezorConnect): void => waiting.get(library)?.();

export const submitPin =
  (pin: string): Step =>
  (dispatch, getState) => {
    const { pinCallBack } = getState().trezor;
    dispatch({ type: "TRZ_PIN_ENTERED" });
    pinCallBack?.(false, pin);
  };

export const submitPassPhrase =
  (passphrase?: string): Step =>
  (dispatch, getState) => {
    const { passPhraseCallBack } = getState().trezor;
    dispatch({ type: "TRZ_PASSPHRASE_ENTERED" });
    passPhraseCallBack?.(false, passphrase);
  };

export const submitWord =
  (word: string): Step =>
  (dispatch, getState) => {
    const { wordCallBack } = getState().trezor;
    dispatch({ type: "TRZ_WORD_ENTERED" });
    wordCallBack?.(false, word);
  };
