/** The simulated Ledger at the USB interface of the test's own process. */
import { vi } from "vitest";
import { createUsb } from "#simnet/ledger/electron.cjs";
import { ledgerOf } from "#simnet/ledger/owner.ts";
import { openPort } from "#simnet/ledger/usb.ts";

/** Returns functions that simulate the device's owner. `directory` is the network's directory. */
export const plugInLedger = (directory: string, testnet = true) => {
  const port = openPort({ testnet, directory });
  const usb = createUsb(async (name, packet) => port[name](packet!));
  vi.stubGlobal("navigator", { usb });
  // the transport looks up its error class there
  vi.stubGlobal("window", globalThis);
  return ledgerOf(directory);
};
