/*
 * Renders records as a table whose columns are set by the headers. Each row is read by the
 * headers' keys, so a key without a header is not shown, and a header without a value leaves an
 * empty cell. Undefined data gives a table with just its head.
 */
import type { ReactNode } from "react";
import { classNames } from "./classNames.ts";
import styles from "./Table.module.css";

export type TableRow = Readonly<Record<string, ReactNode>>;

type TableProps = {
  /** The columns, in their order: the header for each key of the rows. */
  headers: Readonly<Record<string, ReactNode>>;
  data: readonly TableRow[] | undefined;
  /** Returns a row's key, for rows that can move. */
  rowKey?: (row: TableRow, index: number) => string | number;
  className?: string;
  headClassName?: string;
  bodyClassName?: string;
  wrapperClassName?: string;
};

export const Table = ({
  headers,
  data = [],
  rowKey = (_, index) => index,
  className,
  headClassName,
  bodyClassName,
  wrapperClassName,
}: TableProps) => {
  // Follows the order in which the keys were written, except that JavaScript puts integer-like
  // keys first: { name, 2, 1 } would give the columns 1, 2, name.
  const columns = Object.entries(headers);
  return (
    <div className={classNames(styles.wrapper, wrapperClassName)}>
      <table className={classNames(styles.table, className)}>
        <thead className={classNames(styles.head, headClassName)}>
          <tr>
            {columns.map(([name, heading]) => (
              <th key={name} scope="col">
                {heading}
              </th>
            ))}
          </tr>
        </thead>
        <tbody className={classNames(styles.body, bodyClassName)}>
          {data.map((row, index) => (
            <tr key={rowKey(row, index)}>
              {columns.map(([name]) => (
                <td key={name}>{row[name]}</td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
};
