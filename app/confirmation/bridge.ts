import type { ShownQuestion } from "#app/constants/channels.ts";

/** The only functions that the confirmation view's page can call outside of itself. */
export type ConfirmationBridge = {
  onContents: (show: (question: ShownQuestion) => void) => void;
  onHeightAsked: (measure: () => void) => void;
  reportHeight: (heightPx: number) => void;
  reply: (id: string, isAccepted: boolean) => void;
  logError: (text: string) => void;
};
