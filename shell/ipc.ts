/** The main process's end of the channels. */
import { EventEmitter } from "node:events";
import type { IpcMain, IpcMainInvokeEvent } from "electron";

type Handler = Parameters<IpcMain["handle"]>[1];
const handlers = new Map<string, Handler>();

const channels: Pick<IpcMain, "handle" | "handleOnce" | "removeHandler"> = {
  handle: (channel, handler) => {
    if (handlers.has(channel)) throw new Error(`Attempted to register a second handler for '${channel}'`);
    handlers.set(channel, handler);
  },
  handleOnce: (channel, handler) => {
    channels.handle(channel, (...args) => {
      handlers.delete(channel);
      return handler(...args);
    });
  },
  removeHandler: (channel) => void handlers.delete(channel),
};

export const ipcMain = Object.assign(new EventEmitter(), channels);

/** The sender of a message, as in `event.sender` and `event.senderFrame`. */
export type Sender = { sender: unknown; senderFrame: unknown; processId: number; frameId: number };

export const takeNotice = (from: Sender, channel: string, args: unknown[]): void => {
  ipcMain.emit(channel, { ...from, ports: [] }, ...args);
};

/** The sender is blocked until a listener sets `returnValue`, synchronously or later. */
export const takeRequest = (from: Sender, channel: string, args: unknown[]): Promise<unknown> =>
  new Promise((resolve) => {
    const event = { ...from, ports: [] };
    Object.defineProperty(event, "returnValue", { set: resolve });
    // like in Electron, a channel without a listener returns undefined
    if (!ipcMain.emit(channel, event, ...args)) resolve(undefined);
  });

export const takeInvocation = async (from: Sender, channel: string, args: unknown[]): Promise<unknown> => {
  const handler = handlers.get(channel);
  if (!handler) throw new Error(`No handler registered for '${channel}'`);
  return handler({ ...from, type: "frame" } as unknown as IpcMainInvokeEvent, ...args);
};
