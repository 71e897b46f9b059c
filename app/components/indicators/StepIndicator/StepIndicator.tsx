/*
 * Renders a row of buttons from a page count and the current index, and reports a click through
 * `onGotoPage`. The current page is owned by the parent; nothing changes until it passes a new
 * index.
 */
import styles from "./StepIndicator.module.css";

type Props = { pageCount: number; currentPageIndex: number; onGotoPage: (index: number) => void };

/**
 * Indices start at 0. With page 2 current, pages 0 and 1 are checked and those from 3 on are
 * unchecked.
 */
const markOf = (index: number, current: number) => {
  if (index === current) return styles.current;
  return index < current ? styles.checked : styles.unchecked;
};

/** One dot per page of a slide show; each is a button that opens its page. */
export const StepIndicator = ({ pageCount, currentPageIndex, onGotoPage }: Props) => (
  <div className={styles.stepIndicator}>
    {Array.from({ length: pageCount }, (_, index) => `step-${index}`).map((name, index) => (
      <button
        key={name}
        type="button"
        aria-label={name}
        aria-current={index === currentPageIndex ? "step" : undefined}
        className={markOf(index, currentPageIndex)}
        onClick={() => onGotoPage(index)}
      />
    ))}
  </div>
);
