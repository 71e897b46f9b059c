import { useEffect } from "react";
import { InvisibleButton } from "#app/components/buttons/InvisibleButton/InvisibleButton.tsx";
import { KeyBlueButton } from "#app/components/buttons/KeyBlueButton/KeyBlueButton.tsx";
import { ConfirmBox } from "../ConfirmModal/ConfirmBox.tsx";
import { ConfirmModal, type ConfirmModalProps } from "../ConfirmModal/ConfirmModal.tsx";
import { reasonOf } from "./reasons.tsx";
import { useCantCloseModal } from "./useCantCloseModal.ts";

/**
 * Explains why the wallet or the application should stay open. Without properties it is shown when the application
 * refused to close. A button that closes the wallet passes its own question, for the case that there is no reason.
 */
export const CantCloseModals = (props: ConfirmModalProps) => {
  const { reason, cantCloseModalVisible, onHideCantCloseModal, shutdownApp } = useCantCloseModal();
  const isOfApplication = props.show === undefined;

  useEffect(() => {
    // otherwise the dialog would open again with the next reason
    if (isOfApplication && cantCloseModalVisible && !reason) onHideCantCloseModal();
  });

  if (!reason) return props.modalContent ? <ConfirmModal {...props} /> : null;

  const { title, message, closeAnyway, goBack } = reasonOf(reason);
  const leave = () => {
    props.onCancelModal?.();
    onHideCantCloseModal();
  };
  const Back = closeAnyway ? InvisibleButton : KeyBlueButton;
  return (
    <ConfirmBox
      show={props.show ?? cantCloseModalVisible}
      title={title}
      onCancelModal={leave}
      toolbar={
        <>
          {closeAnyway && (
            <KeyBlueButton onClick={() => (props.onSubmit ?? shutdownApp)()}>{closeAnyway}</KeyBlueButton>
          )}
          <Back onClick={leave}>{goBack}</Back>
        </>
      }
    >
      {message(leave)}
    </ConfirmBox>
  );
};
