/*
 * Draws the passphrase dialog without keeping state: the typed text, its validity and the actions
 * come in as props. Enter in a field and the toolbar's submit both lead to onSubmit, while the
 * close mark, a click outside, the Escape key and the toolbar's cancel lead to onCancelModal.
 * Optional props replace the default texts.
 */
import type { KeyboardEvent, ReactNode } from "react";
import { useIntl } from "react-intl";
import { PasswordInput } from "#app/components/inputs/PasswordInput/PasswordInput.tsx";
import { ButtonsToolbar } from "#app/components/shared/ButtonsToolbar/ButtonsToolbar.tsx";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { CloseMark } from "../Modal/CloseMark.tsx";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import styles from "./PassphraseModalContent.module.css";

export type PassphraseModalContentProps = {
  /**
   * Counts as true if left out, by the default in Modal.
   */
  show?: boolean;
  modalTitle?: ReactNode;
  modalDescription?: ReactNode;
  modalClassName?: string;
  passphraseLabel?: ReactNode;
  passphrasePlaceholder?: string;
  /**
   * Affects only the field's display here: no required flag, no error for emptied text, and a
   * suffix in the default placeholder. The caller must compute isValid to match.
   */
  passphraseNotRequired?: boolean;
  submitLabel?: ReactNode;
  /** Additional fields. */
  children?: ReactNode;
  /**
   * null means that nothing has been typed yet, "" that the text was deleted again. A required
   * field shows its error for "" but not for null, so a newly opened dialog starts without one.
   */
  passPhrase: string | null;
  setPassPhrase: (typed: string) => void;
  isValid: boolean;
  /**
   * The Enter key calls this even while isValid is false, so the callback has to check validity
   * itself, as submit in usePassphraseModal does.
   */
  onSubmit: () => void;
  onCancelModal: () => void;
};

/** The enter key is ignored while it chooses from a menu or completes a word of an input method. */
const isEnteredField = ({ key, target, nativeEvent, defaultPrevented }: KeyboardEvent) =>
  key === "Enter" && target instanceof HTMLInputElement && !defaultPrevented && !nativeEvent.isComposing;

/**
 * The key handler sits on the wrapper around all fields, so Enter in an input among the children
 * submits too. In a textarea or on a button it does not, because isEnteredField accepts only input
 * elements.
 */
export const PassphraseModalContent = ({
  show,
  modalTitle,
  modalDescription,
  modalClassName,
  passphraseLabel,
  passphrasePlaceholder,
  passphraseNotRequired,
  submitLabel,
  children,
  passPhrase,
  setPassPhrase,
  isValid,
  onSubmit,
  onCancelModal,
}: PassphraseModalContentProps) => {
  const { formatMessage } = useIntl();
  // Fills the slot in the default placeholder; a passphrasePlaceholder from the caller is used
  // unchanged.
  const ifRequired = passphraseNotRequired
    ? formatMessage({ id: "passphraseModal.ifRequired", defaultMessage: " (if required)" })
    : "";
  return (
    <Modal show={show} className={classNames(styles.passphrase, modalClassName)} onCancelModal={onCancelModal}>
      <CloseMark onClick={onCancelModal} />
      <div>
        <ModalTitle className={styles.headerTitle}>
          {modalTitle ?? <T id="passphraseModal.confirmationRequired" m="Confirmation Required" />}
        </ModalTitle>
        {modalDescription && <div className={styles.headerDescription}>{modalDescription}</div>}
      </div>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it handles the enter key for all of its fields */}
      <div className={styles.content} onKeyDown={(event) => isEnteredField(event) && onSubmit()}>
        <PasswordInput
          id="passphrase"
          newBiggerFontStyle
          autoFocus
          required={!passphraseNotRequired}
          label={passphraseLabel ?? <T id="passphraseModal.privatePassphrase" m="Private Passphrase" />}
          placeholder={
            passphrasePlaceholder ??
            formatMessage(
              { id: "passphraseModal.placeholder", defaultMessage: "Write your Private Passphrase {ifRequired}" },
              { ifRequired },
            )
          }
          value={passPhrase}
          onChange={({ target }) => setPassPhrase(target.value)}
          showErrors={passPhrase !== null && !passPhrase && !passphraseNotRequired}
        />
        {children}
      </div>
      <ButtonsToolbar
        className={styles.toolbar}
        isValid={isValid}
        submitLabel={submitLabel}
        onSubmit={onSubmit}
        onCancelModal={onCancelModal}
      />
    </Modal>
  );
};
