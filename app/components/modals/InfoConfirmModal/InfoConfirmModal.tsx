/*
 * Shows a title and content with a single Close button, which calls onCancelModal just as the
 * modal's own cancelling does.
 */
import { CloseButton } from "#app/components/buttons/CloseButton/CloseButton.tsx";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { InfoModalProps } from "../InfoModal/InfoModal.tsx";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import styles from "./InfoConfirmModal.module.css";

/**
 * This dialog passes neither double nor draggable to Modal, so the type rejects them.
 */
type Props = Omit<InfoModalProps, "double" | "draggable">;

export const InfoConfirmModal = ({ show, modalTitle, modalContent, modalClassName, onCancelModal }: Props) => (
  <Modal show={show} className={classNames(styles.infoConfirm, modalClassName)} onCancelModal={onCancelModal}>
    <ModalTitle className={styles.header}>{modalTitle}</ModalTitle>
    <div>{modalContent}</div>
    <div className={styles.toolbar}>
      <CloseButton onClick={() => onCancelModal?.()}>
        <T id="infoConfirmModal.btnClose" m="Close" />
      </CloseButton>
    </div>
  </Modal>
);
