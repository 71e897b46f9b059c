/*
 * Shows a header that is itself the button for opening and closing the content below it.
 */
import { type ReactNode, useState } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./Collapse.module.css";

/**
 * The info variant differs from the usual one in its style alone.
 */
type Props = { header: ReactNode; content: ReactNode; isInfo?: boolean };

/** A summary, and a long text below it that can be expanded. */
export const Collapse = ({ header, content, isInfo }: Props) => {
  // Closed at first. Closing removes the content from the page, so any state inside it is lost.
  const [isOpen, setOpen] = useState(false);
  return (
    <div className={classNames(styles.collapse, isInfo && styles.info)}>
      <button type="button" className={styles.header} aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        <span>{header}</span>
        <span className={classNames(styles.readMoreIcon, isOpen && styles.active)} />
      </button>
      {isOpen && <div className={styles.content}>{content}</div>}
    </div>
  );
};
