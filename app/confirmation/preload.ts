/** Exposes the confirmation view's three messages and two events, and nothing else. */
import { contextBridge, ipcRenderer } from "electron";
import type { ShownQuestion, ViewEvents, ViewNotices } from "#app/constants/channels.ts";
import type { ConfirmationBridge } from "./bridge.ts";

/**
 * The channel determines the types of the arguments, so a message with the wrong values doesn't
 * compile.
 */
const tell = <Channel extends keyof ViewNotices>(channel: Channel, ...args: Parameters<ViewNotices[Channel]>) =>
  ipcRenderer.send(channel, ...args);
const listen = (channel: keyof ViewEvents, listener: (question: ShownQuestion) => void) => {
  // Drops Electron's event, because its sender would hand the page more than the question.
  ipcRenderer.on(channel, (_event, question) => listener(question));
};

const bridge: ConfirmationBridge = {
  onContents: (show) => listen("fill-confirmation-dialog-contents", show),
  // Calls measure without the question that listen passes on, as this event carries none for the
  // page.
  onHeightAsked: (measure) => listen("change-confirmation-dialog-height", () => measure()),
  reportHeight: (heightPx) => tell("set-confirmation-dialog-height", heightPx),
  reply: (id, isAccepted) => tell("confirmation-dialog-reply", id, isAccepted),
  logError: (text) => tell("confirmation-dialog-error", text),
};

// The page gets these functions, but not ipcRenderer, so it can't choose a channel itself.
contextBridge.exposeInMainWorld("confirmation", bridge);
