import type { ReactNode } from "react";
import { wallet } from "#app/bridge.ts";
import { classNames } from "#app/du-do/index.ts";
import styles from "./HelpLink.module.css";

export type HelpLinkIcon = "docs" | "pools" | "explorer" | "github" | "constitution" | "star" | "matrix" | "forum";

export type HelpLinkProps = {
  icon: HelpLinkIcon;
  title: ReactNode;
  subtitle?: ReactNode;
  /** Opens in the browser, unless there is an `onClick`. */
  href?: string;
  onClick?: () => void;
  /** The entry opens something inside the application. */
  expand?: boolean;
};

/** A card in the list of help topics. */
export const HelpLink = ({ icon, title, subtitle, href, onClick, expand }: HelpLinkProps) => (
  <button
    type="button"
    className={classNames(styles.card, styles[icon])}
    onClick={() => (onClick ? onClick() : href && wallet.openExternalURL(href))}
  >
    <span className={styles.text}>
      <span className={styles.title}>{title}</span>
      <span className={styles.subtitle}>{subtitle}</span>
    </span>
    <span className={expand ? styles.expand : styles.external} />
  </button>
);
