export type ConfirmationCalls = {
  /** Run before a confirmation shows, and after it was answered or failed. */
  onConfirmationDialogCallbacks: (requested: () => unknown, hidden: () => unknown) => void;
};
