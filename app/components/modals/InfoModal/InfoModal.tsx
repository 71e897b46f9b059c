/*
 * Shows information that asks for no decision. The close mark, the button at the bottom and the
 * modal's own cancelling share onCancelModal, so the caller cannot tell which one was used.
 */
import type { ReactNode } from "react";
import { KeyBlueButton } from "#app/components/buttons/KeyBlueButton/KeyBlueButton.tsx";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { CloseMark } from "../Modal/CloseMark.tsx";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import styles from "./InfoModal.module.css";

export type InfoModalProps = {
  show?: boolean;
  modalTitle?: ReactNode;
  modalContent?: ReactNode;
  modalClassName?: string;
  /**
   * Without it, a click on the bottom button does nothing.
   */
  onCancelModal?: () => void;
  /** A wider box for a long text. */
  double?: boolean;
  draggable?: boolean;
};

export const InfoModal = (props: InfoModalProps) => {
  const { show, modalTitle, modalContent, modalClassName, onCancelModal, double, draggable } = props;
  // A dialog needs an accessible name. If modalTitle is missing or an empty string, no ModalTitle
  // is rendered and the ariaLabel takes its place; otherwise the label is left undefined.
  return (
    <Modal
      show={show}
      className={classNames(styles.info, double && styles.double, modalClassName)}
      draggable={draggable}
      onCancelModal={onCancelModal}
      ariaLabel={modalTitle ? undefined : "Information"}
    >
      {modalTitle && <ModalTitle className={styles.title}>{modalTitle}</ModalTitle>}
      <CloseMark onClick={onCancelModal} />
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls a long text */}
      <div className={styles.content} tabIndex={0}>
        {modalContent}
      </div>
      <KeyBlueButton className={classNames(styles.closeButton, "cancel-dragging")} onClick={() => onCancelModal?.()}>
        <T id="infoModal.btnClose" m="Got it" />
      </KeyBlueButton>
    </Modal>
  );
};
