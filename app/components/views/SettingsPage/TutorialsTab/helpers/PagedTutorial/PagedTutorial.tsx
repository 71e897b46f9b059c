/*
 * Renders a tutorial as controlled tabs with two pairs of move buttons, one beside the tabs and
 * one beside the pictures. The position and the visited slides belong to the caller and arrive as
 * props; usePagedTutorial turns them into the previous and next actions. Both pairs share these
 * actions, so they are disabled and move together.
 */
import type { ReactNode } from "react";
import { useIntl } from "react-intl";
import Documentation from "#app/components/shared/Documentation/index.ts";
import { classNames, Tab, Tabs } from "#app/du-do/index.ts";
import type { TutorialSlide } from "../../tutorials/tutorials.tsx";
import type { TutorialProgress } from "../../tutorials/useOnboardingTutorials.ts";
import { CrossfadingImages } from "./CrossfadingImages/CrossfadingImages.tsx";
import styles from "./PagedTutorial.module.css";
import { TabLabel } from "./TabLabel/TabLabel.tsx";
import { usePagedTutorial } from "./usePagedTutorial.ts";

export type PagedTutorialProps = TutorialProgress & {
  /**
   * Each slide's doc serves as React key and as the name of its text, so it has to be unique
   * within the list.
   */
  slides: readonly TutorialSlide[];
  /** Rendered behind the last slide. */
  onFinish?: () => void;
  className?: string;
  tabContentWrapperClassName?: string;
};

/**
 * isDisabled and onClick come from usePagedTutorial; label is the accessible name, needed because
 * the buttons show no text.
 */
type MoveProps = { label: string; isDisabled: boolean; onClick: () => void; className?: string; children?: ReactNode };

/** Looks disabled at the first or last slide, but stays focusable for keyboard users. */
const Move = ({ label, isDisabled, onClick, className, children }: MoveProps) => (
  <button
    type="button"
    aria-label={label}
    aria-disabled={isDisabled || undefined}
    className={classNames(className, isDisabled && styles.disabled)}
    onClick={onClick}
  >
    {children}
  </button>
);

/**
 * Up to and including this number, the labels are spaced evenly.
 */
const FEW_SLIDES = 3;

/** The slides of a tutorial, one at a time, with buttons for the previous and next one. */
export const PagedTutorial = (props: PagedTutorialProps) => {
  const { slides, className, tabContentWrapperClassName } = props;
  const { formatMessage } = useIntl();
  // The props go in whole because the hook also needs the setters and onFinish. With four slides,
  // next is disabled at index 3 unless onFinish is given, in which case the click asks for index 4
  // and calls it. A disabled Move still fires onClick, so the hook checks the range itself.
  // Selecting a tab label does nothing here: onSelectTab is empty, and moving goes through
  // previous and next.
  const { visitedTabs, activeTabIndex, previous, next } = usePagedTutorial(props);
  return (
    <div className={classNames(styles.tabsContainer, className)}>
      <Move {...previous} label="Previous" className={styles.tabButton}>
        <span className={styles.icon} />
      </Move>
      <Tabs
        activeTabIndex={activeTabIndex}
        onSelectTab={() => {}}
        className={classNames(styles.tabs, slides.length <= FEW_SLIDES && styles.spaceEvenly)}
        contentClassName={styles.tabContent}
        aria-label={formatMessage({ id: "tutorial.subtitle", defaultMessage: "Tutorial" })}
      >
        {slides.map((slide, index) => (
          <Tab
            key={slide.doc}
            className={styles.tab}
            label={
              <TabLabel
                slides={slides}
                index={index}
                activeTabIndex={activeTabIndex}
                visited={visitedTabs.includes(index)}
              />
            }
          >
            <div className={classNames(styles.tabContentWrapper, tabContentWrapperClassName)}>
              <div className={styles.stepIndicator}>
                {index + 1}/{slides.length}
              </div>
              <h2 className={styles.tabTitle}>{slide.title}</h2>
              <Documentation
                name={slide.doc}
                className={styles.tabDesc}
                unavailableAlertClassName={styles.unavailableAlert}
              />
              <div className={styles.bottomGrid}>
                <Move {...previous} label="Previous arrow" className={styles.arrow} />
                <CrossfadingImages images={slide.images} />
                <Move {...next} label="Next arrow" className={classNames(styles.arrow, styles.next)} />
              </div>
            </div>
          </Tab>
        ))}
      </Tabs>
      <Move {...next} label="Next" className={classNames(styles.tabButton, styles.next)}>
        <span className={styles.icon} />
      </Move>
    </div>
  );
};
