/** The bridge's end of the channels: the only module that uses Electron's way to send messages. */
import { types } from "node:util";
import type { Invocations, Notices, PageEvents, RequestReply, Requests } from "#app/constants/channels.ts";

type Listener = (event: unknown, ...args: unknown[]) => void;

/** The members of Electron's `ipcRenderer` that are used here. */
export type ChannelPort = {
  sendSync: (channel: string, ...args: unknown[]) => unknown;
  send: (channel: string, ...args: unknown[]) => void;
  invoke: (channel: string, ...args: unknown[]) => Promise<unknown>;
  on: (channel: string, listener: Listener) => unknown;
  removeListener: (channel: string, listener: Listener) => unknown;
};

type EventArgs<E extends keyof PageEvents> = Parameters<PageEvents[E]>;

export type MainProcess = {
  /** Synchronous: blocks until the answer arrives. Throws unless the main process did what it was asked. */
  request: <C extends keyof Requests>(channel: C, ...args: Parameters<Requests[C]>) => ReturnType<Requests[C]>;
  /** Throws an answer that is an error value. */
  invoke: <C extends keyof Invocations>(
    channel: C,
    ...args: Parameters<Invocations[C]>
  ) => Promise<ReturnType<Invocations[C]>>;
  /** Returns a function that invokes the channel with its own arguments. */
  invocable: <C extends keyof Invocations>(
    channel: C,
  ) => (...args: Parameters<Invocations[C]>) => Promise<ReturnType<Invocations[C]>>;
  notify: <C extends keyof Notices>(channel: C, ...args: Parameters<Notices[C]>) => void;
  /** Adds a listener and returns a function that removes it. */
  listen: <E extends keyof PageEvents>(event: E, listener: (...args: EventArgs<E>) => unknown) => () => void;
};

export const connectMainProcess = (port: ChannelPort): MainProcess => {
  const invoke: MainProcess["invoke"] = async (channel, ...args) => {
    const answer = await port.invoke(channel, ...args);
    if (types.isNativeError(answer)) throw answer;
    return answer as never;
  };
  return {
    request: (channel, ...args) => {
      const reply = port.sendSync(channel, ...args) as RequestReply | undefined;
      if (reply && "answer" in reply) return reply.answer as never;
      throw reply?.error ?? new Error(`The main process did not answer ${channel}`);
    },
    invoke,
    invocable:
      (channel) =>
      (...args) =>
        invoke(channel, ...args),
    notify: (channel, ...args) => port.send(channel, ...args),
    listen: (event, listener) => {
      // Electron's event object gives access to all channels, so it is not passed on
      const heard: Listener = (_event, ...args) => listener(...(args as never));
      port.on(event, heard);
      return () => port.removeListener(event, heard);
    },
  };
};
