import type { ReactNode } from "react";
import styles from "./Panel.module.css";

/** The box around the text and the controls of one step. */
export const Panel = ({ children }: { children: ReactNode }) => <div className={styles.panel}>{children}</div>;
