/*
 * Renders labelled values as a definition list with background icons.
 */
import type { ReactNode } from "react";
import type { PictureKey } from "#app/style/themes/keys.ts";
import styles from "./Figures.module.css";

/**
 * `picture` names the CSS variable of the icon and is also the React key, so it has to be unique
 * within one list.
 */
type Figure = { picture: PictureKey; label: ReactNode; value: ReactNode };

/** The most important numbers, each with an icon. */
export const Figures = ({ figures }: { figures: readonly Figure[] }) => (
  <dl className={styles.grid}>
    {figures.map(({ picture, label, value }) => (
      <div key={picture} className={styles.item} style={{ backgroundImage: `var(--${picture})` }}>
        <dt className={styles.label}>{label}</dt>
        <dd className={styles.value}>{value}</dd>
      </div>
    ))}
  </dl>
);
