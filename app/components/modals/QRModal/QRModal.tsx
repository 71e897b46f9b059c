/*
 * Draws a dialog with a title, one block of content and optional paging below it. It holds no
 * state: to switch pages, the caller passes new content and a new counter.
 */
import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import type { InfoModalProps } from "../InfoModal/InfoModal.tsx";
import { CloseMark } from "../Modal/CloseMark.tsx";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import styles from "./QRModal.module.css";

export type QRModalProps = Omit<InfoModalProps, "double"> & {
  /** Switches the pages. */
  pages?: ReactNode;
  /** The current page and the number of pages; falsy if there is only one. */
  pagesRemaining?: ReactNode;
};

export const QRModal = (props: QRModalProps) => {
  // In a draggable dialog the close mark stays a plain button, because its cancel-dragging class
  // keeps a press on it from starting a drag.
  const { show, modalTitle, modalContent, modalClassName, onCancelModal, pages, pagesRemaining, draggable } = props;
  return (
    <Modal
      show={show}
      className={classNames(styles.qr, modalClassName)}
      draggable={draggable}
      onCancelModal={onCancelModal}
    >
      <ModalTitle className={styles.qrTitle}>{modalTitle}</ModalTitle>
      <CloseMark onClick={onCancelModal} />
      <div className={styles.qrContent}>{modalContent}</div>
      {pagesRemaining && <div className={styles.qrCounter}>{pagesRemaining}</div>}
      {pages}
    </Modal>
  );
};
