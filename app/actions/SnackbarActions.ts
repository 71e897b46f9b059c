import type { MessageDescriptor } from "#app/reducers/messages.ts";
import type { SnackbarMessage } from "#app/reducers/snackbar.ts";

/** Leaves only these notices. */
export const dismissAllMessages = (newMessages: SnackbarMessage[]) =>
  ({ type: "SNACKBAR_DISMISS_MESSAGES", newMessages }) as const;

/** Shows one text in the place of every pending notice. */
export const dispatchSingleMessage = (message: MessageDescriptor) =>
  ({ type: "SNACKBAR_SIMPLE_MESSAGE", message }) as const;
