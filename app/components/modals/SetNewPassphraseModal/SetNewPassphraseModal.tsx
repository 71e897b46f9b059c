/*
 * Asks for a new passphrase in two fields and submits it once they agree. `PassphraseModalContent`
 * draws the first field and the buttons, and the confirmation field is passed in as its child.
 * Both values and the validity come from `useSetNewPassphraseModal`, which also wraps the submit
 * and cancel handlers.
 */
import { useIntl } from "react-intl";
import { PasswordInput } from "#app/components/inputs/PasswordInput/PasswordInput.tsx";
import { T } from "#app/i18n/T.tsx";
import {
  PassphraseModalContent,
  type PassphraseModalContentProps,
} from "../PassphraseModal/PassphraseModalContent.tsx";
import { useSetNewPassphraseModal } from "./useSetNewPassphraseModal.ts";

/**
 * The props that are passed through by the caller. The passphrase, its setter and the validity are
 * left out, because this dialog supplies them itself.
 */
type Shown = "show" | "modalTitle" | "modalDescription" | "modalClassName" | "submitLabel";

export type SetNewPassphraseModalProps = Pick<PassphraseModalContentProps, Shown> & {
  /**
   * The result is not awaited, so the fields are cleared even while a returned promise is pending.
   */
  onSubmit: (passphrase: string) => unknown;
  onCancelModal?: () => void;
};

/**
 * Separate from the exported component so that the hook's state lives only while the dialog is
 * shown. Hiding it unmounts this part and drops both typed texts.
 */
const SetNewPassModalContent = ({
  modalTitle,
  modalDescription,
  modalClassName,
  submitLabel,
  onSubmit,
  onCancelModal,
}: SetNewPassphraseModalProps) => {
  const { formatMessage } = useIntl();
  const dialog = useSetNewPassphraseModal({ onSubmit, onCancelModal });
  // The confirmation is null until touched, so its error appears only after the user has emptied
  // the field, not on opening.
  return (
    <PassphraseModalContent
      modalTitle={modalTitle ?? <T id="setNewPassphraseModal.confirmationRequired" m="Confirmation Required" />}
      modalDescription={modalDescription}
      modalClassName={modalClassName}
      submitLabel={submitLabel}
      passphraseLabel={<T id="setNewPassphraseModal.newPassphrase" m="New Passphrase" />}
      passphrasePlaceholder={formatMessage({
        id: "setNewPassphraseModal.newPassphrasePlaceholder",
        defaultMessage: "Write your New Passphrase",
      })}
      passPhrase={dialog.passphrase}
      setPassPhrase={dialog.setPassphrase}
      isValid={dialog.isValid}
      onSubmit={dialog.onSubmitCallback}
      onCancelModal={dialog.onCancelModalCallback}
    >
      <PasswordInput
        id="confirmPassphrase"
        newBiggerFontStyle
        required
        label={<T id="setNewPassphraseModal.confirm" m="Confirm" />}
        placeholder={formatMessage({
          id: "setNewPassphraseModal.confirmPassphrasePlaceholder",
          defaultMessage: "Confirm your Passphrase",
        })}
        value={dialog.confirmPrivPass}
        onChange={({ target }) => dialog.setConfirmPrivPass(target.value)}
        // only the first field submits
        onKeyDownSubmit={(event) => event.preventDefault()}
        showErrors={dialog.confirmPrivPass === ""}
      />
    </PassphraseModalContent>
  );
};

/** Asks for a new passphrase twice. */
export const SetNewPassphraseModal = ({ show = true, ...props }: SetNewPassphraseModalProps) =>
  show ? <SetNewPassModalContent {...props} /> : null;
