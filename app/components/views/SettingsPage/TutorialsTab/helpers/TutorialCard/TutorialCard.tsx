/*
 * Draws a tutorial's title, description and picture, with an optional bar that has one mark per
 * slide. It looks the texts up by name in the tutorials it is given and derives the marks from the
 * caller's progress.
 */
import { classNames } from "#app/du-do/index.ts";
import { pictureStyle } from "../../tutorials/tutorialPictures.ts";
import type { TutorialName, Tutorials } from "../../tutorials/tutorials.tsx";
import styles from "./TutorialCard.module.css";

export type TutorialCardProps = {
  name: TutorialName;
  tutorials: Tutorials;
  visitedTabs?: readonly number[];
  activeTabIndex?: number;
  /** Without it the card is compact. */
  showProgressBar?: boolean;
  className?: string;
};

/** A tutorial's title and progress. It may be inside a button. */
export const TutorialCard = (props: TutorialCardProps) => {
  const { name, tutorials, visitedTabs = [], activeTabIndex, showProgressBar = true, className } = props;
  const { title, desc, thumbnailImage, slides } = tutorials[name];
  // The active style is skipped on the last slide so that it can show as checked. With four
  // slides, index 1 is active while open, but index 3 is checked once it is in visitedTabs.
  const markOf = (index: number) => {
    if (index === activeTabIndex && index < slides.length - 1) return styles.active;
    return visitedTabs.includes(index) && styles.checked;
  };
  // Built from spans throughout, because HTML doesn't allow block elements such as div inside a
  // button.
  return (
    <span className={classNames(styles.overview, !showProgressBar && styles.small, className)}>
      <span className={styles.text}>
        <span className={styles.title}>{title}</span>
        {showProgressBar && (
          <span className={styles.progressBarContainer}>
            <span className={styles.progressBar}>
              {slides.map(({ doc }, index) => (
                <span key={doc} className={classNames(markOf(index))} />
              ))}
            </span>
            <span className={styles.stepIndicator}>
              {(activeTabIndex ?? 0) + 1}/{slides.length}
            </span>
          </span>
        )}
        <span className={styles.desc}>{desc}</span>
      </span>
      <span className={styles.thumbnail} style={thumbnailImage ? pictureStyle(thumbnailImage) : undefined} />
    </span>
  );
};
