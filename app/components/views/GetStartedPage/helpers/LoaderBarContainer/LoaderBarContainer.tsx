import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./LoaderBarContainer.module.css";

export type LoaderBarContainerProps = { loaderBar?: ReactNode; className?: string };

/** The bottom of the window, with the progress bar. */
export const LoaderBarContainer = ({ loaderBar, className }: LoaderBarContainerProps) => (
  <div className={classNames(styles.loaderBarContainer, className)}>
    <div>{loaderBar}</div>
  </div>
);
