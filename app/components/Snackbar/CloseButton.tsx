import { ProgressRing } from "#app/components/indicators/ProgressRing/ProgressRing.tsx";
import type { NotificationProps } from "./Notification.tsx";
import styles from "./Snackbar.module.css";

/** Closes the oldest notice; its ring shows the time until it closes automatically. */
export const CloseButton = ({
  topNotification,
  progress,
  onDismissMessage,
}: Pick<NotificationProps, "topNotification" | "progress" | "onDismissMessage">) =>
  topNotification && (
    <button type="button" aria-label="Close" className={styles.snackbarCloseButtonTop} onClick={onDismissMessage}>
      <ProgressRing radius={13} stroke={2} progress={progress} />
    </button>
  );
