import type { ConfirmationContents } from "#app/constants/channels.ts";

/** All that the view's page can do outside of itself. */
export type ConfirmationBridge = {
  onContents: (show: (contents: ConfirmationContents) => void) => void;
  onHeightAsked: (measure: () => void) => void;
  reportHeight: (heightPx: number) => void;
  reply: (isAccepted: boolean) => void;
  logError: (text: string) => void;
};
