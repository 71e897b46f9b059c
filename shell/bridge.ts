/** One run of a window's preload script: its thread, and its messages to and from the page and the main process. */
import { join } from "node:path";
import { MessageChannel, Worker } from "node:worker_threads";
import type { FromBridge, ToBridge, WorkerData } from "./worker.ts";

/** How the main process answers the preload script. */
export type MainSide = {
  send: (channel: string, args: unknown[]) => void;
  sendSync: (channel: string, args: unknown[]) => Promise<unknown>;
  invoke: (channel: string, args: unknown[]) => Promise<unknown>;
  /** Calls of the preload script's `clipboard` and `shell`, which run in the main process. */
  service: (name: string, args: unknown[]) => Promise<unknown>;
  failed: (error: Error) => void;
};

export type Bridge = {
  /** The objects that the script exposed to the page, once it has run. */
  published: Promise<Uint8Array>;
  /** `place` is the number of the page's message: messages are handled in that order, whichever connection they use. */
  post: (place: number, packed: Uint8Array) => void;
  ask: (place: number, packed: Uint8Array) => Promise<Uint8Array>;
  /** Subscribes to the script's messages to the page, including earlier ones. */
  listen: (listener: (packed: Uint8Array) => void) => void;
  send: (channel: string, args: unknown[]) => void;
  end: () => void;
};

const describe = (error: unknown): string => (error instanceof Error ? String(error) : `Error: ${error}`);

export const startBridge = (preload: string, main: MainSide): Bridge => {
  const { port1: answers, port2 } = new MessageChannel();
  const signal = new Int32Array(new SharedArrayBuffer(4));
  const workerData: WorkerData = { preload, answers: port2, signal };
  const worker = new Worker(join(import.meta.dirname, "worker.js"), { workerData, transferList: [port2] });
  const tell = (message: ToBridge) => worker.postMessage(message);

  const asked = new Map<number, { resolve: (packed: Uint8Array) => void; reject: (error: Error) => void }>();
  let early: Uint8Array[] = [];
  let toPage = (packed: Uint8Array): void => {
    early.push(packed);
  };
  let publish: (packed: Uint8Array) => void;
  const published = new Promise<Uint8Array>((resolve) => {
    publish = resolve;
  });

  /** Wakes the preload script's thread, which is blocked until its request is answered. */
  const wake = (value: unknown) => {
    try {
      answers.postMessage(value);
    } catch {
      answers.postMessage(undefined);
    }
    Atomics.store(signal, 0, 1);
    Atomics.notify(signal, 0);
  };

  worker.on("message", (message: FromBridge) => {
    if (message.type === "published") publish(message.packed);
    else if (message.type === "failed") main.failed(message.error);
    else if (message.type === "toPage") toPage(message.packed);
    else if (message.type === "answer") {
      asked.get(message.number)?.resolve(message.packed);
      asked.delete(message.number);
    } else if (message.type === "send") main.send(message.channel, message.args);
    else if (message.type === "sendSync")
      main.sendSync(message.channel, message.args).then(wake, () => wake(undefined));
    else if (message.type === "service") {
      main.service(message.name, message.args).then(
        (value) => wake({ value }),
        (error) => wake({ error: describe(error) }),
      );
    } else {
      const { number, channel, args } = message;
      main
        .invoke(channel, args)
        .then((value) => tell({ type: "invoked", number, value }))
        .catch((error) => {
          tell({ type: "invoked", number, error: `Error invoking remote method '${channel}': ${describe(error)}` });
        });
    }
  });
  worker.on("error", main.failed);
  worker.on("exit", () => {
    answers.close();
    for (const { reject } of asked.values()) reject(new Error("The bridge has ended."));
    asked.clear();
  });

  return {
    published,
    post: (number, packed) => tell({ type: "posted", number, packed }),
    ask: (number, packed) =>
      new Promise((resolve, reject) => {
        asked.set(number, { resolve, reject });
        tell({ type: "asked", number, packed });
      }),
    listen: (listener) => {
      for (const packed of early) listener(packed);
      early = [];
      toPage = listener;
    },
    send: (channel, args) => tell({ type: "event", channel, args }),
    end: () => void worker.terminate(),
  };
};
