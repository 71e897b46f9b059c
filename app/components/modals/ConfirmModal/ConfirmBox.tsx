/*
 * Lays out a modal with a title, a body and a row of buttons, all supplied by the caller. It has
 * no buttons of its own, which lets ConfirmModal and CantCloseModals share the look with different
 * toolbars.
 */
import type { ReactNode } from "react";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import styles from "./ConfirmModal.module.css";

type Props = {
  show?: boolean;
  onCancelModal?: () => void;
  title?: ReactNode;
  /** The buttons, the confirming one first. */
  toolbar: ReactNode;
  children?: ReactNode;
};

/** The box of every confirmation dialog. */
export const ConfirmBox = ({ show, onCancelModal, title, toolbar, children }: Props) => (
  <Modal show={show} className={styles.confirm} onCancelModal={onCancelModal}>
    <ModalTitle className={styles.headerTitle}>{title}</ModalTitle>
    <div>{children}</div>
    <div className={styles.toolbar}>{toolbar}</div>
  </Modal>
);
