/*
 * Draws the label of one slide tab, its number and title, styled by whether it is active or
 * visited.
 */
import { classNames } from "#app/du-do/index.ts";
import type { TutorialSlide } from "../../../tutorials/tutorials.tsx";
import styles from "./TabLabel.module.css";

type Props = {
  slides: readonly TutorialSlide[];
  /**
   * Counted from zero: index 0 of four slides shows as 1/4.
   */
  index: number;
  /**
   * Left out, no label is marked active.
   */
  activeTabIndex?: number;
  visited: boolean;
  className?: string;
};

export const TabLabel = ({ slides, index, activeTabIndex, visited, className }: Props) => (
  <span
    className={classNames(
      styles.tabLabelContent,
      index === activeTabIndex && styles.active,
      visited && styles.visited,
      className,
    )}
  >
    <b>
      {index + 1}/{slides.length}
    </b>
    <span className={styles.label}>{slides[index]?.label}</span>
  </span>
);
