import type { MessageDescriptor } from "#app/reducers/messages.ts";
import type { SnackbarMessage } from "#app/reducers/snackbar.ts";

/** Removes all notices except these. */
export const dismissAllMessages = (newMessages: SnackbarMessage[]) =>
  ({ type: "SNACKBAR_DISMISS_MESSAGES", newMessages }) as const;

/** Replaces all pending notices with one text. */
export const dispatchSingleMessage = (message: MessageDescriptor) =>
  ({ type: "SNACKBAR_SIMPLE_MESSAGE", message }) as const;
