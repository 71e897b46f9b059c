/*
 * Renders an empty span that gets its looks from the style sheet; the small variant wraps the
 * normal one, so a change to that reaches both.
 */
import { classNames } from "#app/du-do/index.ts";
import styles from "./PebbitBounce.module.css";

/** The mascot, bouncing while something is loading. */
export const PebbitBounce = ({ center }: { center?: boolean }) => (
  <span className={classNames(styles.pebbitBounce, center && styles.center)} />
);

export const PebbitBounceXs = () => (
  <span className={styles.pebbitBounceXs}>
    <PebbitBounce />
  </span>
);
