/*
 * Draws labelled values as a grid below a heading, and opens or closes the grid if the table is
 * expandable. The rows go from DetailsTable to Rows, which calls itself for nested rows and leaves
 * each single value to Value. Value then decides between plain, copyable and linked output.
 */
import { Fragment, type ReactNode, useState } from "react";
import { CopyToClipboardButton } from "#app/components/buttons/CopyToClipboardButton/CopyToClipboardButton.tsx";
import { ButtonIcon, classNames } from "#app/du-do/index.ts";
import { ExternalButton } from "../ExternalButton/index.ts";
import { ExternalLink } from "../ExternalLink/index.ts";
import { TruncatedText } from "../TruncatedText/index.ts";
import styles from "./DetailsTable.module.css";

export type DetailsRow = {
  /**
   * Given without a colon, which Rows appends.
   */
  label: ReactNode;
  /** Nested rows are rendered as a nested table. */
  value: ReactNode | readonly DetailsRow[];
  /**
   * Takes precedence over href: a copyable value is drawn without its link.
   */
  copyable?: boolean;
  /** The number of characters after truncation; the tooltip and the copied text are complete. */
  truncate?: number;
  /** A web page about the value. */
  href?: string;
};

type Props = {
  data?: readonly DetailsRow[];
  title?: ReactNode;
  /** A table that is collapsed at first, and expanded by its heading. */
  expandable?: boolean;
  className?: string;
  headerClassName?: string;
  gridClassName?: string;
};

export const DetailsTable = ({
  data = [],
  title,
  expandable = false,
  className,
  headerClassName,
  gridClassName,
}: Props) => {
  // Read once, when the table is mounted; a later change of expandable does not open or close it.
  const [isOpen, setOpen] = useState(!expandable);
  // A table that is not expandable stays open, so its heading has the active style as well.
  const heading = classNames(styles.header, isOpen && styles.active, expandable && styles.expandable, headerClassName);
  return (
    <div className={className}>
      {expandable ? (
        <button type="button" className={heading} aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
          {title}
          <span className={styles.arrow} />
        </button>
      ) : (
        <div className={heading}>{title}</div>
      )}
      {isOpen && <Rows rows={data} className={gridClassName} />}
    </div>
  );
};

/**
 * Every array counts as nested rows. A list of React elements can therefore not be used as a value
 * directly and has to be wrapped in a fragment.
 */
const isRows = (value: DetailsRow["value"]): value is readonly DetailsRow[] => Array.isArray(value);

/**
 * The caller's class applies to the outer grid; nested grids get the secondary style at every
 * depth.
 */
const Rows = ({ rows, className }: { rows: readonly DetailsRow[]; className?: string }) => (
  <dl className={classNames(styles.grid, className)}>
    {rows.map((row, at) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: rows are never reordered
      <Fragment key={at}>
        <dt>{row.label}:</dt>
        <dd>{isRows(row.value) ? <Rows rows={row.value} className={styles.secondaryGrid} /> : <Value {...row} />}</dd>
      </Fragment>
    ))}
  </dl>
);

const Value = ({ value, copyable, truncate, href }: DetailsRow) => {
  // Truncating and copying turn the value into a string, so they suit texts and numbers; a React
  // element would become "[object Object]". Without truncate, or with 0, the value is drawn as it
  // is.
  const shown = truncate ? <TruncatedText text={String(value)} max={truncate} showTooltip /> : (value as ReactNode);
  if (copyable) {
    return (
      <>
        <span className={styles.copyableText}>{shown}</span>
        <CopyToClipboardButton textToCopy={String(value)} />
      </>
    );
  }
  // An empty href counts as no link too. Otherwise both the value and the icon button after it
  // lead to the same page.
  if (!href) return shown;
  return (
    <>
      <ExternalLink href={href}>{shown}</ExternalLink>
      <ExternalButton href={href} ButtonComponent={ButtonIcon} type="searchBlock" className={styles.linkButton} />
    </>
  );
};
