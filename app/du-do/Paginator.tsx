import { useState } from "react";
import { useIntl } from "react-intl";
import { ButtonIcon } from "./ButtonIcon.tsx";
import { classNames } from "./classNames.ts";
import styles from "./Paginator.module.css";

type PaginatorProps = {
  pageCount: number;
  /** Called with the chosen page, counted from 0. */
  onPageChange: (page: { selected: number }) => void;
  /** The page shown at first, counted from 0. */
  initialPage?: number;
  className?: string;
};

/** The first page, the last, those around the current one, and a gap where pages are left out. */
export const pagesShown = (pageCount: number, current: number): (number | "gap")[] => {
  const shown = Array.from({ length: pageCount }, (_, page) => page).filter(
    (page) => page === 0 || page === pageCount - 1 || Math.abs(page - current) <= 1,
  );
  return shown.flatMap((page, index) => {
    const left = page - (shown[index - 1] ?? page);
    // a gap of a single page would take as much room as that page
    return left > 2 ? ["gap", page] : left === 2 ? [page - 1, page] : [page];
  });
};

export const Paginator = ({ pageCount, onPageChange, initialPage = 0, className }: PaginatorProps) => {
  const { formatMessage } = useIntl();
  const [chosen, setChosen] = useState(initialPage);
  const current = Math.max(0, Math.min(chosen, pageCount - 1));
  const choose = (selected: number) => {
    setChosen(selected);
    onPageChange({ selected });
  };
  return (
    <nav
      className={classNames(styles.pages, className)}
      aria-label={formatMessage({ id: "controls.pages", defaultMessage: "Pages" })}
    >
      <ButtonIcon
        type="chevronLeft"
        aria-label={formatMessage({ id: "controls.previousPage", defaultMessage: "Previous page" })}
        disabled={current === 0}
        onClick={() => choose(current - 1)}
      />
      {pagesShown(pageCount, current).map((page, index) =>
        page === "gap" ? (
          // biome-ignore lint/suspicious/noArrayIndexKey: a gap is its place
          <span key={`gap${index}`} className={styles.gap}>
            …
          </span>
        ) : (
          <button
            type="button"
            key={page}
            className={styles.page}
            aria-current={page === current ? "page" : undefined}
            aria-label={formatMessage({ id: "controls.page", defaultMessage: "Page {page}" }, { page: page + 1 })}
            onClick={() => page !== current && choose(page)}
          >
            {page + 1}
          </button>
        ),
      )}
      <ButtonIcon
        type="chevronRight"
        aria-label={formatMessage({ id: "controls.nextPage", defaultMessage: "Next page" })}
        disabled={current >= pageCount - 1}
        onClick={() => choose(current + 1)}
      />
    </nav>
  );
};
