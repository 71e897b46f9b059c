const { contextBridge, ipcRenderer } = require("electron");

contextBridge.exposeInMainWorld("questions", {
  onQuestion: (/** @type {(text: string) => void} */ listener) =>
    void ipcRenderer.on("question", (_event, text) => listener(text)),
  answer: (/** @type {boolean} */ answer) => ipcRenderer.send("answer", answer),
});
