/*
 * Shows a document inside InfoModal: its name goes to Documentation, which becomes the content,
 * and the remaining properties, such as show and onCancelModal, pass through unchanged.
 */
import { Documentation } from "#app/components/shared/Documentation/Documentation.tsx";
import { InfoModal, type InfoModalProps } from "../InfoModal/InfoModal.tsx";
import styles from "./DocumentationInfoModal.module.css";

export type DocumentationInfoModalProps = Omit<InfoModalProps, "modalContent"> & {
  /** The document's name. */
  document: string;
};

export const DocumentationInfoModal = ({ document, ...props }: DocumentationInfoModalProps) => (
  <InfoModal {...props} modalContent={<Documentation name={document} className={styles.infoDocumentation} />} />
);
