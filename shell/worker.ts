/**
 * Runs a window's preload script beside the page, in a separate thread: the page can only access what the script
 * exposes. Reloading the page ends this thread and starts another.
 */
import { EventEmitter } from "node:events";
import { createRequire } from "node:module";
import { type MessagePort, parentPort, receiveMessageOnPort, workerData } from "node:worker_threads";
import type { ContextBridge, IpcRenderer, IpcRendererEvent, Shell } from "electron";
import { openCrossing } from "./crossing.ts";
import { provideElectron } from "./provide.ts";

export type WorkerData = { preload: string; answers: MessagePort; signal: Int32Array };

/** Messages to the main process. */
export type FromBridge =
  | { type: "published"; packed: Uint8Array }
  | { type: "failed"; error: Error }
  | { type: "toPage"; packed: Uint8Array }
  | { type: "answer"; number: number; packed: Uint8Array }
  | { type: "send"; channel: string; args: unknown[] }
  | { type: "sendSync"; channel: string; args: unknown[] }
  | { type: "invoke"; number: number; channel: string; args: unknown[] }
  | { type: "service"; name: string; args: unknown[] };

/** Messages to the preload script. `number` is the position of a page's message in the order of the page's calls. */
export type ToBridge =
  | { type: "posted"; number: number; packed: Uint8Array }
  | { type: "asked"; number: number; packed: Uint8Array }
  | { type: "event"; channel: string; args: unknown[] }
  | { type: "invoked"; number: number; value?: unknown; error?: string };

const { preload, answers, signal } = workerData as WorkerData;
const port = parentPort as MessagePort;
const tell = (message: FromBridge) => port.postMessage(message);

/** Blocks this thread until the main process has answered. */
const request = (message: FromBridge): unknown => {
  Atomics.store(signal, 0, 0);
  tell(message);
  // the first wake-up may belong to the previous answer, which was received without waiting
  while (Atomics.load(signal, 0) === 0) Atomics.wait(signal, 0, 0);
  return receiveMessageOnPort(answers)?.message;
};
const service = (name: string, ...args: unknown[]): unknown => {
  const { value, error } = request({ type: "service", name, args }) as { value?: unknown; error?: string };
  if (error !== undefined) throw new Error(error);
  return value;
};

const events = new EventEmitter();
const invocations = new Map<number, { resolve: (value: unknown) => void; reject: (error: Error) => void }>();
let lastInvocation = 0;

const ipcRenderer: Pick<IpcRenderer, "send" | "sendSync" | "invoke"> & EventEmitter = Object.assign(events, {
  send: (channel: string, ...args: unknown[]) => tell({ type: "send", channel, args }),
  sendSync: (channel: string, ...args: unknown[]) => request({ type: "sendSync", channel, args }),
  invoke: (channel: string, ...args: unknown[]) =>
    new Promise((resolve, reject) => {
      const number = ++lastInvocation;
      tell({ type: "invoke", number, channel, args });
      invocations.set(number, { resolve, reject });
    }),
});

const published = new Map<string, unknown>();
const contextBridge: Pick<ContextBridge, "exposeInMainWorld"> = {
  exposeInMainWorld: (name, api) => {
    if (published.has(name)) throw new Error("Cannot bind an API on top of an existing property on the window object");
    published.set(name, api);
  },
};

const shell: Pick<Shell, "openExternal"> = {
  openExternal: async (url) => void service("openExternal", url),
};

const crossing = openCrossing((packed) => tell({ type: "toPage", packed }));

/** The page's messages use several connections: each one is kept here until all earlier ones have arrived. */
const early = new Map<number, ToBridge & { number: number }>();
let next = 0;
const takeInOrder = (message: ToBridge & { number: number }) => {
  early.set(message.number, message);
  for (let due = early.get(next); due; due = early.get(next)) {
    early.delete(next);
    next += 1;
    if (due.type === "posted") crossing.receive(due.packed);
    if (due.type === "asked") tell({ type: "answer", number: due.number, packed: crossing.answer(due.packed) });
  }
};

port.on("message", (message: ToBridge) => {
  if (message.type === "event") {
    events.emit(message.channel, { sender: ipcRenderer } as unknown as IpcRendererEvent, ...message.args);
  } else if (message.type === "invoked") {
    const waiter = invocations.get(message.number);
    invocations.delete(message.number);
    if (message.error === undefined) waiter?.resolve(message.value);
    else waiter?.reject(new Error(message.error));
  } else takeInOrder(message);
});

// Like in a page, an error in one callback stops neither the others nor the preload script.
for (const fault of ["uncaughtException", "unhandledRejection"] as const) {
  process.on(fault, (error: unknown) => console.error("Uncaught in the bridge:", error));
}

provideElectron({ contextBridge, ipcRenderer, shell });
try {
  createRequire(preload)(preload);
} catch (error) {
  tell({ type: "failed", error: error as Error });
}
tell({ type: "published", packed: crossing.pack([...published]) });
