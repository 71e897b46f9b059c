export type ConfirmationCalls = {
  /** Called before a confirmation is shown, and after it was answered or has failed. */
  onConfirmationDialogCallbacks: (requested: () => unknown, hidden: () => unknown) => void;
};
