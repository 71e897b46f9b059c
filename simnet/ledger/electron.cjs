/**
 * Plugs the simulated Ledger into the application on Electron, without code in the application itself. Electron loads
 * this module before the application (`--require`). The main process runs the device, and makes every page load the
 * same module as a preload script, which replaces Chromium's `navigator.usb`.
 */

/**
 * Calls a function of the device's port (`usb.ts`).
 * @typedef {(name: "device" | "reset" | "write" | "read", packet?: Uint8Array) => Promise<any>} CallPort
 */

/**
 * The part of `navigator.usb` that the Ledger's library uses. Pages get the source text of this function, so it can't use
 * anything outside itself.
 * @param {CallPort} callPort
 */
const createUsb = (callPort) => {
  let isClaimed = false;
  const done = async () => {};
  const vendorSpecific = { interfaceClass: 0xff };
  const configuration = { interfaces: [{ interfaceNumber: 0, alternates: [vendorSpecific] }] };
  const connection = {
    configuration,
    configurations: [configuration],
    open: done,
    close: done,
    reset: done,
    claimInterface: async () => {
      if (isClaimed) throw new DOMException("Unable to claim interface.", "NetworkError");
      isClaimed = true;
      await callPort("reset");
    },
    releaseInterface: async () => {
      isClaimed = false;
    },
    /** @param {number} _endpoint @param {Uint8Array} packet */
    transferOut: (_endpoint, packet) => callPort("write", packet),
    transferIn: async () => {
      const packet = await callPort("read");
      if (packet) return { data: new DataView(Uint8Array.from(packet).buffer) };
      isClaimed = false;
      throw new DOMException("The device was disconnected.", "NotFoundError");
    },
  };
  const getDevices = async () => {
    const description = await callPort("device");
    return description ? [{ ...description, ...connection }] : [];
  };
  const requestDevice = async () => {
    const [device] = await getDevices();
    if (!device) throw new DOMException("No device selected.", "NotFoundError");
    return device;
  };
  return Object.assign(new EventTarget(), { getDevices, requestDevice });
};

/** The build of `usb.ts`. */
const portModule = "../../build/simnet/usb.js";

const runDevice = () => {
  const { app, ipcMain, session } = require("electron");
  const testnet = !process.argv.some((arg) => arg.startsWith("--mainnet"));
  /** @type {Promise<any> | undefined} */
  let port;
  ipcMain.handle("simulated-usb", async (_event, name, packet) => {
    port ??= import(portModule).then(({ openPort }) => openPort({ testnet }));
    return (await port)[name](packet);
  });
  app.whenReady().then(() => {
    const { defaultSession } = session;
    // Electron 34 and older have only `setPreloads`
    if (defaultSession.registerPreloadScript) {
      defaultSession.registerPreloadScript({ type: "frame", filePath: __filename });
    } else defaultSession.setPreloads([__filename]);
  });
};

const plugIntoPage = async () => {
  const { ipcRenderer, webFrame } = require("electron");
  const plugIn = await webFrame.executeJavaScript(
    `(callPort) => void Object.defineProperty(navigator, "usb", { value: (${createUsb})(callPort) })`,
  );
  plugIn(/** @type {CallPort} */ ((name, packet) => ipcRenderer.invoke("simulated-usb", name, packet)));
};

if (process.type === "browser") runDevice();
else if (process.type === "renderer") plugIntoPage();
// for tests of the page's scripts
else module.exports = { createUsb };
