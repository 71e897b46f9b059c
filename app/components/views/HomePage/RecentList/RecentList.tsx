/*
 * Frames a recent list with a title and an optional link, or shows a loading indicator in place of
 * all of it.
 */
import type { ReactNode } from "react";
import { TavrelLoading } from "#app/components/indicators/index.ts";
import styles from "./RecentList.module.css";

type Props = {
  className?: string;
  /**
   * While true, the title and the children aren't drawn, even if there are entries already.
   */
  isLoading: boolean;
  title: ReactNode;
  /** A link to the whole list. */
  seeAll?: ReactNode;
  children: ReactNode;
};

/** The common layout of both recent lists. */
export const RecentList = ({ className, isLoading, title, seeAll, children }: Props) => (
  <section className={className}>
    {isLoading ? (
      <TavrelLoading className={styles.loading} />
    ) : (
      <>
        <div className={styles.homeContentTitle}>
          <h2 className={styles.title}>{title}</h2>
          {seeAll}
        </div>
        {children}
      </>
    )}
  </section>
);
