import { type ReactNode, useState } from "react";
import { useIntl } from "react-intl";
import { goBackHistory } from "#app/actions/application/navigation.ts";
import { T } from "#app/i18n/T.tsx";
import { useDispatch } from "#app/store/react.ts";
import styles from "./PagedTutorial.module.css";

export type PagerProps = {
  currentPageIndex: number;
  pageCount: number;
  onNextPage: () => void;
  onPreviousPage: () => void;
  onGoToPage: (index: number) => void;
  onFinish: () => void;
};

const usePagedTutorial = () => {
  const dispatch = useDispatch();
  return { onGoBackHistory: () => dispatch(goBackHistory()) };
};

/**
 * Renders one page. A function instead of a component, so that the buttons shared by all pages stay mounted and keep
 * the focus.
 */
export type TutorialPage = (pager: PagerProps) => ReactNode;

type Props = { title: ReactNode; pages: readonly TutorialPage[] };

/**
 * Consecutive pages with a button for the next one; the last one, and the close button, return to the previous screen.
 */
export const PagedTutorial = ({ title, pages }: Props) => {
  const [currentPageIndex, setCurrentPageIndex] = useState(0);
  const { onGoBackHistory } = usePagedTutorial();
  const onGoToPage = (index: number) => {
    if (index in pages) setCurrentPageIndex(index);
  };
  return (
    <>
      <button
        type="button"
        className={styles.closeButton}
        aria-label={useIntl().formatMessage({ id: "tutorialpage.back", defaultMessage: "Back" })}
        onClick={onGoBackHistory}
      />
      <h1 className={styles.title}>{title}</h1>
      <div className={styles.subtitle}>
        <T id="tutorial.subtitle" m="Tutorial" />
      </div>
      <div className={styles.page}>
        {pages[currentPageIndex]?.({
          currentPageIndex,
          pageCount: pages.length,
          onNextPage: () => onGoToPage(currentPageIndex + 1),
          onPreviousPage: () => onGoToPage(currentPageIndex - 1),
          onGoToPage,
          onFinish: onGoBackHistory,
        })}
      </div>
    </>
  );
};
