/** The short notices over the page: what came of a command, and new transactions. */

import { type StateOf, slice } from "#app/store/slice.ts";
import type { NormalizedWalletTransaction } from "./grpc.ts";

/** A text of the interface with its English wording, for `useIntl().formatMessage`. */
export type MessageDescriptor = { id: string; defaultMessage: string };

export type SnackbarMessage = {
  /** "Success", "Error", "SNACKBAR_SIMPLE_MESSAGE", or the direction or kind of a new transaction */
  type: string;
  message: MessageDescriptor | (Omit<NormalizedWalletTransaction, "type"> & { type: string });
  values?: Readonly<Record<string, unknown>>;
  /** a simple message has none */
  key?: string;
};

const fields = { application: { messages: [] as SnackbarMessage[] }, wallet: {} };

export type SnackbarState = StateOf<typeof fields>;

export type SnackbarPayloads = {
  SNACKBAR_SIMPLE_MESSAGE: { message: MessageDescriptor };
  SNACKBAR_DISMISS_MESSAGES: { newMessages: SnackbarMessage[] };
};

export const snackbar = slice<SnackbarState, SnackbarPayloads>(fields, {
  SNACKBAR_SIMPLE_MESSAGE: ({ message }) => ({ messages: [{ type: "SNACKBAR_SIMPLE_MESSAGE", message }] }),
  SNACKBAR_DISMISS_MESSAGES: ({ newMessages }) => ({ messages: newMessages }),
});
