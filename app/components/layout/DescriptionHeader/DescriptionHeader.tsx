/*
 * Places an optional action button ahead of the description. The button's wrapper is rendered even
 * when there is no button.
 */
import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./DescriptionHeader.module.css";

type Props = { description?: ReactNode; actionButton?: ReactNode; className?: string };

/** The description of a page, below its title. */
export const DescriptionHeader = ({ description, actionButton, className }: Props) => (
  <div className={classNames(styles.header, className)}>
    <div className={styles.actionButton}>{actionButton}</div>
    {description}
  </div>
);
