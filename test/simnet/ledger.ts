/** The simulated Ledger at the USB interface of the test's own process, as the desktop shell provides it. */
import { vi } from "vitest";
import { type Devices, offerDevice } from "#shell/page/usb.ts";
import { offerPort, takeUsbStep } from "#shell/usb.ts";
import { ledgerOf } from "#simnet/ledger/owner.ts";
import { openPort } from "#simnet/ledger/usb.ts";

/** Returns functions that simulate the device's owner. `directory` is the network's directory. */
export const plugInLedger = (directory: string, testnet = true) => {
  offerPort(async () => openPort({ testnet, directory }));
  const usb = Object.assign(new EventTarget(), {
    requestDevice: async () => Promise.reject(new Error("there is no other device")),
    getDevices: async () => [],
  }) as Devices;
  const page = {};
  offerDevice(usb, (step) => takeUsbStep(page, step));
  vi.stubGlobal("navigator", { usb });
  // the transport looks up its error class there
  vi.stubGlobal("window", globalThis);
  return ledgerOf(directory);
};
