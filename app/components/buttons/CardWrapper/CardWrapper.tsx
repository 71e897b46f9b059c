import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./CardWrapper.module.css";

type Props = {
  onClick: () => void;
  /** For the card to which one comes back. */
  autoFocus?: boolean;
  className?: string;
  children?: ReactNode;
};

/** A card that leads on, wherever one clicks it. */
export const CardWrapper = ({ className, autoFocus, onClick, children }: Props) => (
  // biome-ignore lint/a11y/noAutofocus: only where the focus was before
  <button type="button" className={classNames(styles.cardWrapper, className)} autoFocus={autoFocus} onClick={onClick}>
    {children}
    <span className={styles.continueButton}>
      <span className={styles.continueArrow} />
    </span>
  </button>
);
