/*
 * Draws a cancel button and a submit button, and leaves all state to the owner. Submitting is
 * blocked while the input is invalid or loading is set; cancelling stays possible in both cases.
 */
import type { ReactNode } from "react";
import { CvUiButton } from "#app/components/buttons/CvUiButton/CvUiButton.tsx";
import { InvisibleCvUiButton } from "#app/components/buttons/InvisibleCvUiButton/InvisibleCvUiButton.tsx";
import { T } from "#app/i18n/T.tsx";

type Props = {
  /**
   * Both handlers are optional; without one, a click on its button does nothing.
   */
  onSubmit?: () => void;
  onCancelModal?: () => void;
  /**
   * Replaces the usual "Continue" unless it is null or undefined.
   */
  submitLabel?: ReactNode;
  /** Undefined means always valid; null means not valid yet. */
  isValid?: boolean | null;
  loading?: boolean;
  className?: string;
};

/** The buttons at the end of a dialog. */
export const ButtonsToolbar = ({ onSubmit, onCancelModal, submitLabel, isValid = true, loading, className }: Props) => (
  <div className={className}>
    <InvisibleCvUiButton onClick={() => onCancelModal?.()}>
      <T id="passphraseModal.btnCancel" m="Cancel" />
    </InvisibleCvUiButton>
    <CvUiButton disabled={!isValid || loading} loading={loading} onClick={() => onSubmit?.()}>
      {submitLabel ?? <T id="passphraseModal.continue" m="Continue" />}
    </CvUiButton>
  </div>
);
