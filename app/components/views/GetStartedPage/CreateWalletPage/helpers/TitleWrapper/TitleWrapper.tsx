import type { ReactNode } from "react";
import { Title } from "../../../helpers/index.ts";
import styles from "./TitleWrapper.module.css";

/** What a screen is called, and beside it how to leave it. */
export const TitleWrapper = ({ title, children }: { title: ReactNode; children?: ReactNode }) => (
  <div className={styles.titleWrapper}>
    <Title>{title}</Title>
    {children}
  </div>
);
