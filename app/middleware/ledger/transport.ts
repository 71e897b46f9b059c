/** Opens the USB connection to a Ledger. The vendor's library is loaded with the first one. */
export const openTransport = async () => {
  const { Buffer } = await import("buffer");
  // the library counts on Node's global
  globalThis.Buffer ??= Buffer;
  const { default: WebUsb } = await import("@ledgerhq/hw-transport-webusb");
  return WebUsb.create();
};
