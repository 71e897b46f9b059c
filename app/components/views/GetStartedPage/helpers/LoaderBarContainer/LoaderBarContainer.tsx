import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./LoaderBarContainer.module.css";

export type LoaderBarContainerProps = { loaderBar?: ReactNode; className?: string };

/** The foot of the window, where one sees how far the start is. */
export const LoaderBarContainer = ({ loaderBar, className }: LoaderBarContainerProps) => (
  <div className={classNames(styles.loaderBarContainer, className)}>
    <div>{loaderBar}</div>
  </div>
);
