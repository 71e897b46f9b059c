import type { ComponentProps } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./PageBody.module.css";
import { usePageBody } from "./usePageBody.ts";

type Props = ComponentProps<"div"> & {
  /** One of the first screens: wide margins below a strip with the logo. */
  getStarted?: boolean;
  isTestNet?: boolean;
};

/** The scrolling body of the page. Its first element marks the top, for whoever wants to lead back there. */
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
