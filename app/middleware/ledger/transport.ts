/** Opens the USB connection to a Ledger. The vendor's library is loaded on first use. */
export const openTransport = async () => {
  const { Buffer } = await import("buffer");
  // the library needs Node's global `Buffer`
  globalThis.Buffer ??= Buffer;
  const { default: WebUsb } = await import("@ledgerhq/hw-transport-webusb");
  return WebUsb.create();
};
