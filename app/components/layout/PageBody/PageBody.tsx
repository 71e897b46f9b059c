import type { ComponentProps } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./PageBody.module.css";
import { usePageBody } from "./usePageBody.ts";

type Props = ComponentProps<"div"> & {
  /** For start screens: wide margins below a bar with the logo. */
  getStarted?: boolean;
  isTestNet?: boolean;
};

/** The page's scroll area. Its first element is the target for scrolling to the top. */
export const PageBody = ({ className, getStarted, isTestNet, children, ...attributes }: Props) => {
  const { pageBodyScrollHandler, pageBodyTopRef } = usePageBody();
  return (
    <div
      className={classNames(
        styles.pageBody,
        getStarted && styles.getstarted,
        isTestNet && styles.testnetBody,
        className,
      )}
      onScroll={pageBodyScrollHandler}
      {...attributes}
    >
      <div ref={pageBodyTopRef} className={styles.pageBodyTop} />
      {children}
    </div>
  );
};
