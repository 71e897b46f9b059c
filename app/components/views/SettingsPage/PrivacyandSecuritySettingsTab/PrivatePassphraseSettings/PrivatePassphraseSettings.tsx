/*
 * Shows the button for changing the private passphrase, wired to the state and handler of
 * usePrivatePassphrase.
 */
import { ChangePassphraseButton } from "#app/components/buttons/index.ts";
import { WatchOnlyWarnNotification } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Box } from "../../helpers/index.ts";
import styles from "./PrivatePassphraseSettings.module.css";
import { usePrivatePassphrase } from "./usePrivatePassphrase.ts";

export const PrivatePassphraseSettings = () => {
  // The one flag isChangePassPhraseDisabled both activates the watch-only warning and disables the
  // button, so the two can't disagree. isChanging shows the loading state while a change attempt
  // is under way.
  const { isChangePassPhraseDisabled, isChanging, onAttemptChangePassphrase } = usePrivatePassphrase();
  return (
    <Box>
      <WatchOnlyWarnNotification isActive={isChangePassPhraseDisabled}>
        <ChangePassphraseButton
          className={styles.changePassphraseButton}
          modalTitle={<T id="settings.changeConfirmation" m="Change your passphrase" />}
          buttonLabel={<T id="settings.privatePassphrase.buttonLabel" m="Update Private Passphrase" />}
          isDisabled={isChangePassPhraseDisabled}
          loading={isChanging}
          onSubmit={onAttemptChangePassphrase}
        />
      </WatchOnlyWarnNotification>
    </Box>
  );
};
