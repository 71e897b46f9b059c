/*
 * Shows the form for a new account name, without keeping any state. Each change is reported to the
 * row, which passes the text back as `renameAccountName`. Enter and the Rename button call the
 * same callback; it takes no arguments, because the row knows the number and the typed name.
 */
import { useIntl } from "react-intl";
import { InvisibleButton, KeyBlueButton } from "#app/components/buttons/index.ts";
import { TextInput } from "#app/components/inputs/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./RenameAccount.module.css";

/**
 * In characters as JavaScript counts them: 50 are accepted, 51 are marked as an error.
 */
const MAX_NAME_LENGTH = 50;

type Props = {
  /**
   * Null until something is typed, and again after renaming.
   */
  renameAccountName: string | null;
  /**
   * Set by submitting or clearing an empty name, so that a newly opened form shows no error yet.
   */
  hasFailedAttempt: boolean;
  updateRenameAccountName: (typed: string) => void;
  renameAccount: () => void;
  hideRenameAccount: () => void;
};

export const RenameAccount = (props: Props) => {
  const { renameAccountName, hasFailedAttempt, updateRenameAccountName, renameAccount, hideRenameAccount } = props;
  const { formatMessage } = useIntl();
  // `maxLength` limits typing, but not a value set by code, which is why the length is checked as
  // well. This error shows at once, without waiting for a failed attempt.
  const isTooLong = (renameAccountName ?? "").length > MAX_NAME_LENGTH;
  return (
    <div className={styles.rename}>
      <h3 className={styles.renameTitle}>
        <T id="accounts.rename" m="Rename Account" />
      </h3>
      <div className={styles.renameFields}>
        <TextInput
          id="newAccountName"
          label={
            <>
              <T id="accounts.newName" m="New Account Name" />:
            </>
          }
          className={styles.renameValue}
          required
          autoFocus
          placeholder={formatMessage({ id: "accounts.rename.newNamePlaceholder", defaultMessage: "New Account Name" })}
          maxLength={MAX_NAME_LENGTH}
          value={renameAccountName}
          onChange={({ target }) => updateRenameAccountName(target.value)}
          onKeyDownSubmit={renameAccount}
          invalid={isTooLong}
          showErrors={hasFailedAttempt || isTooLong}
        />
      </div>
      <div className={styles.confirmNewAccount}>
        <InvisibleButton onClick={hideRenameAccount}>
          <T id="accounts.cancelRenameBtn" m="Cancel" />
        </InvisibleButton>
        <KeyBlueButton onClick={renameAccount}>
          <T id="accounts.renameBtn" m="Rename" />
        </KeyBlueButton>
      </div>
    </div>
  );
};
