/*
 * Draws a plain notice: the translated text, a copy button if it is an error, and the close
 * button.
 */
import { type MessageDescriptor as Descriptor, type PrimitiveType, useIntl } from "react-intl";
import { CopyToClipboardButton } from "#app/components/buttons/CopyToClipboardButton/CopyToClipboardButton.tsx";
import { CloseButton } from "./CloseButton.tsx";
import type { NotificationProps } from "./Notification.tsx";
import styles from "./Snackbar.module.css";

type Props = Omit<NotificationProps, "message"> & { message: Descriptor };

export const Message = ({ message, values, type, ...closing }: Props) => {
  // Formatted once, so that the copy button yields exactly the text on screen, with its values
  // filled in.
  const text = useIntl().formatMessage(message, values as Record<string, PrimitiveType>);
  return (
    <>
      <div className={styles.snackbarMessage}>{text}</div>
      {type === "Error" && <CopyToClipboardButton className={styles.copyButton} textToCopy={text} />}
      <CloseButton {...closing} />
    </>
  );
};
