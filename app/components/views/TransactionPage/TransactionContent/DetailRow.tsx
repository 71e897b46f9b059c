/*
 * Draws the rows of a transaction's details, and links that swap the transaction in the current
 * address.
 */
import type { ReactNode } from "react";
import { Link, useLocation } from "react-router";
import { classNames } from "#app/du-do/index.ts";
import styles from "./TransactionContent.module.css";

type Props = { label?: ReactNode; className?: string; valueClassName?: string; children: ReactNode };

export const DetailRow = ({ label, className, valueClassName, children }: Props) => (
  <div className={classNames(styles.topRow, className)}>
    <dt className={styles.name}>{label && <>{label}:</>}</dt>
    <dd className={classNames(styles.value, valueClassName)}>{children}</dd>
  </div>
);

/** Links to the details of another transaction; the list in the background stays the same. */
export const DetailsLink = ({ from, to }: { from: string; to: string }) => {
  // Only the first occurrence of from is replaced: at /a/old, from "old" to "new" leads to /a/new.
  // A path without it stays unchanged.
  const { pathname } = useLocation();
  return <Link to={pathname.replace(from, to)}>{to}</Link>;
};
