/*
 * Lays out one tutorial page, with the named document as text and a picture above the navigation.
 * It keeps no state: the pager's index and count decide which links appear, and its callbacks do
 * the moving.
 */
import { StepIndicator } from "#app/components/indicators/index.ts";
import Documentation from "#app/components/shared/Documentation/index.ts";
import { classNames, Link } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { PagerProps } from "../PagedTutorial/PagedTutorial.tsx";
import styles from "./StandardPage.module.css";

/**
 * Each name is also looked up as a class in the style sheet, so a new picture needs a class there.
 */
export type TutorialPicture =
  "staking01" | "lifecycle01" | "lifecycle02" | "lifecycle03" | "lifecycle04" | "lifecycle05" | "lifecycle06";

type Props = PagerProps & { image: TutorialPicture; docName: string };

/**
 * Of two pages, index 0 shows a disabled Previous and Next, and index 1 shows Previous and Finish.
 * A single page shows Finish alone.
 */
export const StandardPage = ({ image, docName, currentPageIndex, pageCount, ...go }: Props) => (
  <div className={styles.standardPage}>
    <div className={styles.text}>
      <Documentation name={docName} />
    </div>
    <div className={styles.imageAndIndicator}>
      <div className={classNames(styles.image, styles[image])} />
      <div className={styles.indicator}>
        {pageCount > 1 && (
          <>
            <Link aria-disabled={currentPageIndex === 0} className={styles.previous} onClick={go.onPreviousPage}>
              <T id="tutorial.standardPage.previousPage" m="Previous" />
            </Link>
            <StepIndicator pageCount={pageCount} currentPageIndex={currentPageIndex} onGotoPage={go.onGoToPage} />
          </>
        )}
        {currentPageIndex === pageCount - 1 ? (
          <Link onClick={go.onFinish}>
            <T id="tutorial.standardPage.finish" m="Finish" />
          </Link>
        ) : (
          <Link onClick={go.onNextPage}>
            <T id="tutorial.standardPage.nextPage" m="Next" />
          </Link>
        )}
      </div>
    </div>
  </div>
);
