import type { Ref } from "react";
import { classNames } from "#app/du-do/index.ts";
import type { TutorialSlide } from "../../../tutorials/tutorials.tsx";
import styles from "./TabLabel.module.css";

type Props = {
  slides: readonly TutorialSlide[];
  index: number;
  activeTabIndex?: number;
  visited: boolean;
  /** The element that scrolls the slide's label into view. */
  tabRef: Ref<HTMLSpanElement>;
  className?: string;
};

export const TabLabel = ({ slides, index, activeTabIndex, visited, tabRef, className }: Props) => (
  <span
    ref={tabRef}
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
