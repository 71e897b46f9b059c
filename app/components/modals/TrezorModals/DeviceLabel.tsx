import styles from "./TrezorModals.module.css";

/** The device's name as the dialogs call it. */
export const DeviceLabel = ({ label }: { label?: string | null }) => (
  <span className={styles.label}>&apos;{label}&apos;</span>
);
