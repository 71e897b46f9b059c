/*
 * Fills ConfirmBox with a confirming and a cancelling button. Neither button hides the dialog:
 * they only call onSubmit or onCancelModal, and the caller has to change show in response.
 */
import type { ReactNode } from "react";
import { DangerButton } from "#app/components/buttons/DangerButton/DangerButton.tsx";
import { InvisibleButton } from "#app/components/buttons/InvisibleButton/InvisibleButton.tsx";
import { KeyBlueButton } from "#app/components/buttons/KeyBlueButton/KeyBlueButton.tsx";
import { T } from "#app/i18n/T.tsx";
import { ConfirmBox } from "./ConfirmBox.tsx";

export type ConfirmModalProps = {
  show?: boolean;
  modalTitle?: ReactNode;
  modalContent?: ReactNode;
  onSubmit?: () => void;
  onCancelModal?: () => void;
  confirmLabel?: ReactNode;
  /** The confirmed action is destructive. */
  danger?: boolean;
};

/**
 * The confirming handler reads the click count from the event's detail. A single click has 1 and a
 * click made with the keyboard has 0, so both confirm, while the second click of a pair has 2 and
 * is dropped.
 */
export const ConfirmModal = (props: ConfirmModalProps) => {
  const { show, modalTitle, modalContent, onSubmit, onCancelModal, confirmLabel, danger } = props;
  const ConfirmButton = danger ? DangerButton : KeyBlueButton;
  return (
    <ConfirmBox
      show={show}
      title={modalTitle}
      onCancelModal={onCancelModal}
      toolbar={
        <>
          {/* the second click of a double click, for example on a link, confirms nothing */}
          <ConfirmButton onClick={({ detail }) => detail < 2 && onSubmit?.()}>
            {confirmLabel ?? <T id="infoModal.btnConfirm" m="Confirm" />}
          </ConfirmButton>
          <InvisibleButton onClick={() => onCancelModal?.()}>
            <T id="confirmModal.btnCancel" m="Cancel" />
          </InvisibleButton>
        </>
      }
    >
      {modalContent}
    </ConfirmBox>
  );
};
