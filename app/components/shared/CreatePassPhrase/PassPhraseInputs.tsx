/*
 * Draws the two passphrase fields of a new wallet, without any state of its own. Values, setters
 * and the result of the comparison come from the owner, and each edit goes straight back to it as
 * plain text. Both fields share one validity, so they change to success together.
 */
import type { KeyboardEvent } from "react";
import { useIntl } from "react-intl";
import { PasswordInput } from "#app/components/inputs/PasswordInput/PasswordInput.tsx";
import { T } from "#app/i18n/T.tsx";
import styles from "./PassPhraseInputs.module.css";

type Props = {
  passPhrase: string;
  /**
   * Receives the complete text of the field after each edit, not the typed character.
   */
  setPassPhrase: (typed: string) => void;
  passPhraseVerification: string;
  setPassPhraseVerification: (typed: string) => void;
  /** The first field has been edited. */
  hasFailedAttempt: boolean;
  /** Both fields contain the same passphrase. */
  isValid: boolean;
  /**
   * Used by both fields, so the enter key has the same effect in either of them.
   */
  onKeyDownSubmit: (event: KeyboardEvent) => void;
};

export const PassPhraseInputs = (props: Props) => {
  const { formatMessage } = useIntl();
  const { isValid, hasFailedAttempt, onKeyDownSubmit } = props;
  // The same isValid goes to both fields, so the first one is not marked as successful before the
  // second matches it.
  const shared = { newBiggerFontStyle: true, hideIcons: true, showSuccess: isValid, onKeyDownSubmit };
  // The fields treat errors differently. The first waits for hasFailedAttempt before it shows that
  // it is required; the second has errors enabled from the start and counts as invalid until both
  // match, which includes two empty fields. The first one's success message is a single space, so
  // the words of success stand below the second field alone.
  return (
    <div className={styles.fields}>
      <form>
        <PasswordInput
          {...shared}
          id="passPhrase"
          required
          label={<T id="createWallet.passhraseInput.label" m="Private passphrase" />}
          placeholder={formatMessage({
            id: "createWallet.passphrasePlaceholder",
            defaultMessage: "Write your Private Passphrase",
          })}
          value={props.passPhrase}
          onChange={({ target }) => props.setPassPhrase(target.value)}
          showErrors={hasFailedAttempt}
          requiredMessage={
            <T id="createWallet.passphraseInput.errors.noPassPhrase" m="*Please enter your private passphrase" />
          }
          successMessage=" "
        />
      </form>
      <form>
        <PasswordInput
          {...shared}
          id="passPhraseVerification"
          label={<T id="createWallet.passphraseInput.verifyLabel" m="Repeat Private Passphrase" />}
          placeholder={formatMessage({
            id: "createWallet.verifyPassphrasePlaceholder",
            defaultMessage: "Confirm your Private Passphrase",
          })}
          value={props.passPhraseVerification}
          onChange={({ target }) => props.setPassPhraseVerification(target.value)}
          showErrors
          invalid={!isValid}
          invalidMessage={<T id="createWallet.passphraseInput.errors.noMatch" m="*Passphrases do not match" />}
          successMessage={<T id="createWallet.passphraseInput.match" m="Repeated correctly" />}
        />
      </form>
    </div>
  );
};
