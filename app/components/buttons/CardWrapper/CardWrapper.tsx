import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./CardWrapper.module.css";

type Props = {
  onClick: () => void;
  /** Marks the card to which the focus returns. */
  autoFocus?: boolean;
  className?: string;
  children?: ReactNode;
};

/** A card that is a link as a whole. */
export const CardWrapper = ({ className, autoFocus, onClick, children }: Props) => (
  // biome-ignore lint/a11y/noAutofocus: only where the focus was before
  <button type="button" className={classNames(styles.cardWrapper, className)} autoFocus={autoFocus} onClick={onClick}>
    {children}
    <span className={styles.continueButton}>
      <span className={styles.continueArrow} />
    </span>
  </button>
);
