/*
 * Renders a section's title with an optional documentation button, followed by the section's own
 * children.
 */
import type { ReactNode } from "react";
import { DocButton } from "#app/components/buttons/DocButton/DocButton.tsx";
import { classNames } from "#app/du-do/index.ts";
import styles from "./Subtitle.module.css";

/**
 * A missing or empty `docUrl` leaves out the button. `className` is added to the outermost
 * element, not to the heading.
 */
type Props = { title: ReactNode; docUrl?: string; className?: string; children?: ReactNode };

/** The heading of a page's section. */
export const Subtitle = ({ title, docUrl, className, children }: Props) => (
  <div className={classNames(styles.tabbedPageSubtitle, className)}>
    <div className={styles.titleContainer}>
      <h2 className={styles.title}>{title}</h2>
      {docUrl && <DocButton docUrl={docUrl} className={styles.docButton} />}
    </div>
    {children}
  </div>
);
