/** Notices about the results of commands, and about new transactions: a stack with the newest at the bottom. */
import { motion } from "motion/react";
import { useLayoutEffect, useRef } from "react";
import { useIntl } from "react-intl";
import { classNames } from "#app/du-do/index.ts";
import { getStyles } from "#app/theme.ts";
import { Notification } from "./Notification.tsx";
import styles from "./Snackbar.module.css";
import { useSnackbar } from "./useSnackbar.ts";

const ofTransaction = (kind?: string) => classNames(styles.snackbar, styles.snackbarTxMixin, kind);

/** Keyed by the notice's type. */
const snackbarClasses: Readonly<Record<string, string>> = {
  ticket: ofTransaction(styles.snackbarStake),
  vote: ofTransaction(styles.snackbarStake),
  revocation: ofTransaction(styles.snackbarStake),
  received: ofTransaction(styles.snackbarReceive),
  sent: ofTransaction(styles.snackbarSend),
  ticketfee: ofTransaction(styles.snackbarTicketfee),
  Warning: classNames(styles.snackbar, styles.snackbarWarning),
  Error: classNames(styles.snackbar, styles.snackbarError),
  Success: classNames(styles.snackbar, styles.snackbarSuccess),
  SNACKBAR_SIMPLE_MESSAGE: classNames(styles.snackbar, styles.snackbarSimpleMessage),
};

export const Snackbar = () => {
  const { uiAnimations, messages, progress, clearHideTimer, enableHideTimer, onDismissMessage } = useSnackbar();
  const panel = useRef<HTMLElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the height depends on the notices
  useLayoutEffect(() => {
    // the pages use it to let the user scroll their last buttons out from under the notices
    document.body.style.setProperty("--notices-height", `${panel.current?.offsetHeight ?? 0}px`);
  }, [messages]);
  const motionOf = uiAnimations && {
    layout: "position" as const,
    initial: { y: 30 },
    animate: { y: 0 },
    transition: { type: "spring" as const, ...getStyles.springs.tab },
  };
  return (
    <section
      ref={panel}
      className={styles.snackbarPanel}
      // an open dialog would take it for a click outside, and close
      onMouseUp={(event) => event.stopPropagation()}
      aria-label={useIntl().formatMessage({ id: "snackbar.notifications", defaultMessage: "Notifications" })}
      aria-live="polite"
    >
      {messages.map(({ key, ...message }, index) => (
        <motion.div
          key={key ?? message.type}
          {...motionOf}
          className={snackbarClasses[message.type] ?? "snackbar"}
          onMouseEnter={clearHideTimer}
          onMouseLeave={enableHideTimer}
          onFocus={clearHideTimer}
          onBlur={enableHideTimer}
        >
          <Notification
            {...message}
            topNotification={index === 0}
            progress={progress}
            onDismissMessage={onDismissMessage}
          />
        </motion.div>
      ))}
    </section>
  );
};
