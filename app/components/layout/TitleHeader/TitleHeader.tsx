/*
 * Renders a page's title row: an icon, the heading and a documentation button together, then one
 * more button. Only the heading is unconditional.
 */
import type { ReactNode } from "react";
import { DocButton } from "#app/components/buttons/DocButton/DocButton.tsx";
import { classNames } from "#app/du-do/index.ts";
import styles from "./TitleHeader.module.css";

export type TitleHeaderProps = {
  title: ReactNode;
  /** One of the `…_ICON` constants, which is the name of the class with the image. */
  iconType?: string;
  /**
   * When this is falsy its wrapper is left out too, so no empty box remains.
   */
  optionalButton?: ReactNode;
  /**
   * Without it no documentation button appears.
   */
  docUrl?: string;
};

export const TitleHeader = ({ title, iconType, optionalButton, docUrl }: TitleHeaderProps) => (
  <div className={classNames(styles.container, "flex-row")}>
    <div className={styles.name}>
      {iconType && (
        <div className={styles.icon}>
          <div className={styles[iconType]} />
        </div>
      )}
      <h1 className={styles.title}>{title}</h1>
      {docUrl && <DocButton docUrl={docUrl} className={styles.docButton} />}
    </div>
    {optionalButton && <div className={styles.button}>{optionalButton}</div>}
  </div>
);
