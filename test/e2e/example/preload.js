const { clipboard, contextBridge, ipcRenderer, shell } = require("electron");

/** @type {Record<string, (...args: unknown[]) => unknown>} */
const handlers = {};
let loads = 0;

contextBridge.exposeInMainWorld("bridge", {
  constants: { answer: 42, nothing: undefined, bytes: new Uint8Array([1, 2, 255]) },
  countLoads: () => ++loads,
  hasNode: () => typeof require === "function",
  get: (/** @type {string} */ name) => ipcRenderer.sendSync("get", name),
  getLater: () => ipcRenderer.sendSync("get-later"),
  invoke: (/** @type {string} */ channel, /** @type {unknown[]} */ ...args) => ipcRenderer.invoke(channel, ...args),
  notify: (/** @type {string} */ text) => ipcRenderer.send("notice", text),
  send: (/** @type {string} */ channel, /** @type {unknown[]} */ ...args) => ipcRenderer.send(channel, ...args),
  on: (/** @type {string} */ channel, /** @type {(...args: unknown[]) => void} */ listener) =>
    void ipcRenderer.on(channel, (_event, ...args) => listener(...args)),
  echo: (/** @type {unknown} */ value) => value,
  typeOf: (/** @type {object} */ value) => value.constructor.name,
  fail: () => {
    throw Object.assign(new TypeError("it broke"), { code: 5 });
  },
  failLater: async () => {
    throw Object.assign(new RangeError("it broke later"), { code: 5 });
  },
  openStream: async (/** @type {number} */ count) => ({
    on: (/** @type {string} */ event, /** @type {(...args: unknown[]) => unknown} */ handler) => {
      handlers[event] = handler;
    },
    start: () => {
      for (let number = 0; number < count; number++) handlers.data?.({ number, bytes: new Uint8Array(3).fill(number) });
      handlers.end?.();
    },
  }),
  crash: () => void setTimeout(() => handlers.missing?.call(undefined), 0),
  copy: (/** @type {string} */ text) => clipboard.writeText(text),
  paste: () => clipboard.readText(),
  openExternal: (/** @type {string} */ url) => shell.openExternal(url),
});
