/**
 * A simulated USB device. If the shell has a port for it, pages find only this device through `navigator.usb`
 * (`page/usb.ts`), and none of Chromium's.
 */
import type { UsbAnswer, UsbDescription, UsbStep } from "./messages.ts";

export type UsbPort = {
  /** The device that is connected now. */
  device: () => UsbDescription | undefined;
  reset: () => void;
  write: (packet: Uint8Array) => void;
  /** Returns undefined when the device is unplugged meanwhile. */
  read: () => Promise<Uint8Array | undefined>;
};

let open: (() => Promise<UsbPort>) | undefined;
let port: Promise<UsbPort> | undefined;
/** The page that has claimed the device. */
let claimant: object | undefined;

/** The port is opened when a page first asks for devices. */
export const offerPort = (openPort: () => Promise<UsbPort>): void => {
  open = openPort;
  port = undefined;
  claimant = undefined;
};

const failure = (name: string, message: string): UsbAnswer => ({ error: { name, message } });
const disconnected = (): UsbAnswer => failure("NotFoundError", "The device was disconnected.");

/** Runs a page's call to the device. Returns undefined when there is no port. */
export const takeUsbStep = async (page: object, { call, packet = [] }: UsbStep): Promise<UsbAnswer | undefined> => {
  if (!open) return undefined;
  port ??= open();
  const usb = await port;
  const device = usb.device();
  if (!device) claimant = undefined;
  if (call === "find") return { device };
  if (!device) return disconnected();
  // a reloaded page has lost its claim
  if (call === "claim" && claimant === page) return failure("NetworkError", "Unable to claim interface.");
  if (call === "claim") claimant = page;
  if (call === "release") claimant = undefined;
  if (call === "claim" || call === "release") usb.reset();
  if (call === "write") usb.write(Uint8Array.from(packet));
  if (call !== "read") return {};
  const answer = await usb.read();
  return answer ? { packet: [...answer] } : disconnected();
};
