import type { ConfirmationContents } from "#app/constants/channels.ts";

/** The only functions that the confirmation view's page can call outside of itself. */
export type ConfirmationBridge = {
  onContents: (show: (contents: ConfirmationContents) => void) => void;
  onHeightAsked: (measure: () => void) => void;
  reportHeight: (heightPx: number) => void;
  reply: (isAccepted: boolean) => void;
  logError: (text: string) => void;
};
