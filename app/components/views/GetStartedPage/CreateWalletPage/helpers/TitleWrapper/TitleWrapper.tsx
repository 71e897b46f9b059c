import type { ReactNode } from "react";
import { Title } from "../../../helpers/index.ts";
import styles from "./TitleWrapper.module.css";

/** A screen's title, with a back button. */
export const TitleWrapper = ({ title, children }: { title: ReactNode; children?: ReactNode }) => (
  <div className={styles.titleWrapper}>
    <Title>{title}</Title>
    {children}
  </div>
);
