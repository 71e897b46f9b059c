/** The local network's Ledger at the USB port of a test's own process, as the desktop shell has it. */
import { vi } from "vitest";
import { type Devices, offerDevice } from "#shell/page/usb.ts";
import { offerPort, takeUsbStep } from "#shell/usb.ts";
import { ledgerOf } from "#simnet/ledger/owner.ts";
import { openPort } from "#simnet/ledger/usb.ts";

/** Gives the hand of its owner. `directory` is that of the network. */
export const plugInLedger = (directory: string, testnet = true) => {
  offerPort(async () => openPort({ testnet, directory }));
  const usb = Object.assign(new EventTarget(), {
    requestDevice: async () => Promise.reject(new Error("there is no other device")),
    getDevices: async () => [],
  }) as Devices;
  const page = {};
  offerDevice(usb, (step) => takeUsbStep(page, step));
  vi.stubGlobal("navigator", { usb });
  // where the transport looks for the errors' class
  vi.stubGlobal("window", globalThis);
  return ledgerOf(directory);
};
