/*
 * Frames the fields of a form; if a document is named, it also adds a draggable button that opens
 * this explanation, and the style that goes with it.
 */
import type { ReactNode } from "react";
import { InfoDocModalButton } from "#app/components/buttons/index.ts";
import { classNames } from "#app/du-do/index.ts";
import styles from "./FormCard.module.css";

type Props = {
  /** The in-app document that explains the form. */
  document?: string;
  children: ReactNode;
};

export const FormCard = ({ document, children }: Props) => (
  <div className={classNames(styles.form, document && styles.isExplained)}>
    {document && <InfoDocModalButton className={styles.buttonRight} document={document} draggable />}
    {children}
  </div>
);
