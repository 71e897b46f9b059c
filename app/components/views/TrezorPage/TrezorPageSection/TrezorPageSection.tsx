import type { ContainerProps } from "../TrezorPageContent.tsx";
import styles from "./TrezorPageSection.module.css";

/** A section that is always open. */
export const TrezorPageSection = ({ label, children }: ContainerProps) => (
  <section>
    <h2 className={styles.label}>{label}</h2>
    <div className={styles.container}>{children}</div>
  </section>
);
