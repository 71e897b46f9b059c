/*
 * Groups a tab's title and description in one block and puts the optional button after it, so the
 * tabs share one layout.
 */
import type { ReactNode } from "react";
import styles from "./PageHeader.module.css";

type Props = { title: ReactNode; description: ReactNode; optionalButton?: ReactNode };

/** The description of a tab. */
export const PageHeader = ({ title, description, optionalButton }: Props) => (
  <div className={styles.header}>
    <div>
      <h2 className={styles.title}>{title}</h2>
      <p className={styles.description}>{description}</p>
    </div>
    {optionalButton}
  </div>
);
