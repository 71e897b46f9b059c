import styles from "./TrezorModals.module.css";

/** The device's name in the dialogs. */
export const DeviceLabel = ({ label }: { label?: string | null }) => (
  <span className={styles.label}>&apos;{label}&apos;</span>
);
