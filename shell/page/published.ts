/**
 * Runs in a page before its own scripts: creates global objects from those that the preload script exposed. A
 * synchronous call is a blocking request to the page's own URL; all other messages are posted, and the answers arrive
 * over one streaming response.
 */
import { openCrossing } from "../crossing.ts";
import { type AskPort, type Device, type Devices, offerDevice } from "./usb.ts";

const address = (document.currentScript as HTMLScriptElement).src.replace(/[^/]*$/, "");
const fromBase64 = (text: string) => Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0));

let queue: Uint8Array[] = [];
let sent = 0;

/** Sends the queued messages first, so that the other side receives everything in the order of the page's calls. */
const takeQueue = (): Blob => {
  const row = new Blob(queue as Uint8Array<ArrayBuffer>[]);
  queue = [];
  return row;
};

const flush = () => {
  if (queue.length === 0) return;
  fetch(`${address}post?${sent++}`, { method: "POST", body: takeQueue() }).catch(() => {
    console.error("The bridge has ended.");
  });
};

const post = (packed: Uint8Array) => {
  if (queue.length === 0) queueMicrotask(flush);
  queue.push(packed);
};

const ask = (packed: Uint8Array): Uint8Array => {
  flush();
  const request = new XMLHttpRequest();
  request.open("POST", `${address}ask?${sent++}`, false);
  // a synchronous request can only return text: each character is one byte
  request.overrideMimeType("text/plain; charset=x-user-defined");
  request.send(packed as Uint8Array<ArrayBuffer>);
  if (request.status !== 200) throw new Error("The bridge has ended.");
  const text = request.responseText;
  const bytes = new Uint8Array(text.length);
  for (let at = 0; at < bytes.length; at++) bytes[at] = text.charCodeAt(at);
  return bytes;
};

const crossing = openCrossing(post, ask);

const deepFreeze = <T>(value: T): T => {
  if (typeof value === "object" && value !== null && !ArrayBuffer.isView(value)) {
    for (const inner of Object.values(value)) deepFreeze(inner);
    Object.freeze(value);
  }
  return value;
};

/**
 * Reads the streaming response: complete messages are handled as they arrive, and the pieces of a long one are joined
 * only once.
 */
const listen = async () => {
  const response = await fetch(`${address}events`);
  const reader = (response.body as ReadableStream<Uint8Array>).getReader();
  let pieces: Uint8Array[] = [];
  let size = 0;
  let wanted = 4;
  for (;;) {
    const { value, done } = await reader.read();
    if (done) return;
    pieces.push(value);
    size += value.length;
    if (size < wanted) continue;
    const row = new Uint8Array(size);
    let end = 0;
    for (const piece of pieces) {
      row.set(piece, end);
      end += piece.length;
    }
    const lengths = new DataView(row.buffer);
    const nextLength = () => (size - end >= 4 ? lengths.getUint32(end) : 4);
    end = 0;
    for (wanted = nextLength(); wanted <= size - end; wanted = nextLength()) end += wanted;
    crossing.receive(row.subarray(0, end));
    pieces = [row.subarray(end)];
    size -= end;
  }
};

/** The user chooses a USB device in Chromium's own list; then the application's permission handler is asked. */
const guardDevices = (usb: Devices) => {
  const request = usb.requestDevice.bind(usb);
  const list = usb.getDevices.bind(usb);
  const isAllowed = async ({ vendorId, productId }: Device) =>
    (await fetch(`${address}device`, { method: "POST", body: JSON.stringify({ vendorId, productId }) })).ok;
  usb.requestDevice = async (options) => {
    const device = await request(options);
    if (await isAllowed(device)) return device;
    await device.forget();
    throw new DOMException("The application refuses this device.", "SecurityError");
  };
  usb.getDevices = async () => {
    const devices = await list();
    const answers = await Promise.all(devices.map(isAllowed));
    return devices.filter((_, index) => answers[index]);
  };
};
const askPort: AskPort = async (step) => {
  const response = await fetch(`${address}usb`, { method: "POST", body: JSON.stringify(step) });
  return response.ok ? response.json() : undefined;
};
if ("usb" in navigator) {
  const usb = navigator.usb as Devices;
  offerDevice(usb, askPort);
  guardDevices(usb);
}

// The server replaces this text with the packed list of names and values.
const published = crossing.unpack(fromBase64("%PUBLISHED%")) as [string, unknown][];
for (const [name, value] of published) {
  Object.defineProperty(window, name, { value: deepFreeze(value), enumerable: true });
}
listen().catch(() => console.error("The bridge has ended."));
