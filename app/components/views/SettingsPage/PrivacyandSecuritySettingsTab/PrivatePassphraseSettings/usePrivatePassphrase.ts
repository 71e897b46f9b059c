/*
 * Connects the passphrase button to the store: status flags come out of the settings, and a submit
 * becomes a dispatched changePassphraseAttempt.
 */
import { changePassphraseAttempt } from "#app/actions/accounts/accountPassphrases.ts";
import type { PassphraseChange } from "#app/components/modals/index.ts";
import { useSettings } from "#app/hooks/index.ts";
import { useDispatch } from "#app/store/react.ts";

export const usePrivatePassphrase = () => {
  const dispatch = useDispatch();
  const { isChangePassPhraseDisabled, changePassphraseRequestAttempt } = useSettings();
  return {
    isChangePassPhraseDisabled,
    isChanging: Boolean(changePassphraseRequestAttempt),
    // Turns a null passphrase into an empty string and a null dexAppPassword into undefined.
    onAttemptChangePassphrase: (passphrase: string | null, change: PassphraseChange) => {
      const { newPassphrase, priv, dexAppPassword } = change;
      return dispatch(changePassphraseAttempt(passphrase ?? "", newPassphrase, priv, dexAppPassword ?? undefined));
    },
  };
};
