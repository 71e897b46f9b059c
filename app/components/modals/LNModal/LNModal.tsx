/*
 * Puts a close mark and a title above the caller's content. The mark and the modal itself share
 * onCancelModal, so both ways of closing end in the same handler.
 */
import type { ReactNode } from "react";
import { CloseMark } from "../Modal/CloseMark.tsx";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import styles from "./LNModal.module.css";

type Props = { show?: boolean; title: ReactNode; onCancelModal?: () => void; children?: ReactNode };

/** The wide box of the Lightning dialogs. */
export const LNModal = ({ show, title, onCancelModal, children }: Props) => (
  <Modal show={show} className={styles.modal} onCancelModal={onCancelModal}>
    <CloseMark onClick={onCancelModal} />
    <ModalTitle className={styles.title}>{title}</ModalTitle>
    {children}
  </Modal>
);
