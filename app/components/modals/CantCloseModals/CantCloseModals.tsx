import { useEffect } from "react";
import { InvisibleButton } from "#app/components/buttons/InvisibleButton/InvisibleButton.tsx";
import { KeyBlueButton } from "#app/components/buttons/KeyBlueButton/KeyBlueButton.tsx";
import { ConfirmBox } from "../ConfirmModal/ConfirmBox.tsx";
import { ConfirmModal, type ConfirmModalProps } from "../ConfirmModal/ConfirmModal.tsx";
import { reasonOf } from "./reasons.tsx";
import { useCantCloseModal } from "./useCantCloseModal.ts";

/**
 * Tells why the wallet or the application had better stay open. Without properties it is the application's own: it
 * shows when a close was refused. A button that closes the wallet gives its own question for when nothing forbids it.
 */
export const CantCloseModals = (props: ConfirmModalProps) => {
  const { reason, cantCloseModalVisible, onHideCantCloseModal, shutdownApp } = useCantCloseModal();
  const isOfApplication = props.show === undefined;

  useEffect(() => {
    // otherwise it would come up unasked with the next reason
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
