import type { SnackbarMessage } from "#app/reducers/snackbar.ts";
import { Message } from "./Message.tsx";
import { Transaction } from "./Transaction.tsx";

export type NotificationProps = SnackbarMessage & {
  /** The oldest notice, which closes next. */
  topNotification: boolean;
  /** The elapsed share of its time, in percent. */
  progress: number;
  onDismissMessage: () => void;
};

export const Notification = ({ message, ...props }: NotificationProps) =>
  "txHash" in message ? <Transaction {...props} message={message} /> : <Message {...props} message={message} />;
