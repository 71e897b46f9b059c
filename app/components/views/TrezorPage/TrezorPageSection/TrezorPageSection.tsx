import type { ReactNode } from "react";
import styles from "./TrezorPageSection.module.css";

/** The layout of a section. */
export type ContainerProps = { label: ReactNode; children: ReactNode };

/** A section that is always expanded. */
export const TrezorPageSection = ({ label, children }: ContainerProps) => (
  <section>
    <h2 className={styles.label}>{label}</h2>
    <div className={styles.container}>{children}</div>
  </section>
);
