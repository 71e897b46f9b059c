/** The simulated USB device for a page: the part of `navigator.usb` that libraries for hardware wallets use. */
import type { UsbAnswer, UsbDescription, UsbStep } from "../messages.ts";

/** Undefined when the shell has no USB port. */
export type AskPort = (step: UsbStep) => Promise<UsbAnswer | undefined>;

/**
 * The class code that the USB standard reserves for interfaces with a vendor's own protocol.
 */
const VENDOR_SPECIFIC = 0xff;

/**
 * Only claiming, releasing, writing and reading reach the port. The other calls succeed at once,
 * because a page expects them to exist, and `forget` is also called by the guard in published.ts
 * when it refuses a device.
 */
const createDevice = (description: UsbDescription, askPort: AskPort) => {
  // Turns an error in the answer into a DOMException with the same name, so the page's call
  // rejects. A missing answer counts as an empty one, without an error.
  const take = async (step: UsbStep): Promise<UsbAnswer> => {
    const answer = (await askPort(step)) ?? {};
    if (answer.error) throw new DOMException(answer.error.message, answer.error.name);
    return answer;
  };
  const configuration = {
    configurationValue: 1,
    interfaces: [{ interfaceNumber: 0, alternates: [{ interfaceClass: VENDOR_SPECIFIC }] }],
  };
  const done = async (): Promise<void> => {};
  return {
    ...description,
    configuration,
    configurations: [configuration],
    open: done,
    close: done,
    reset: done,
    selectConfiguration: done,
    forget: done,
    claimInterface: async () => void (await take({ call: "claim" })),
    releaseInterface: async () => void (await take({ call: "release" })),
    transferOut: async (_endpoint: number, data: Uint8Array) => {
      // The step travels as JSON: a typed array would become an object with index keys, so the
      // bytes are spread into a plain array.
      await take({ call: "write", packet: [...data] });
      return { status: "ok", bytesWritten: data.length };
    },
    transferIn: async () => {
      const { packet = [] } = await take({ call: "read" });
      return { status: "ok", data: new DataView(Uint8Array.from(packet).buffer) };
    },
  };
};

export type Device = UsbDescription & { forget: () => Promise<void> };
type Filter = Partial<Pick<UsbDescription, "vendorId" | "productId">>;
export type Devices = {
  requestDevice: (options: { filters: Filter[] }) => Promise<Device>;
  getDevices: () => Promise<Device[]>;
};

/** Replaces Chromium's own USB interface with the device at the port. */
export const offerDevice = (usb: Devices, askPort: AskPort): void => {
  // Both originals are bound before they are replaced below; otherwise the fallbacks would call
  // the replacements again without end.
  const request = usb.requestDevice.bind(usb);
  const list = usb.getDevices.bind(usb);
  // Undefined means no port, and the callers fall back to Chromium. An empty list means a port
  // without a device, and there is no fallback.
  const find = async (): Promise<Device[] | undefined> => {
    const answer = await askPort({ call: "find" });
    return answer && (answer.device ? [createDevice(answer.device, askPort)] : []);
  };
  usb.getDevices = async () => (await find()) ?? list();
  usb.requestDevice = async (options) => {
    const found = await find();
    if (!found) return request(options);
    // A field missing from a filter matches every device: `{ vendorId: 1 }` accepts 1/2 and 1/3,
    // but not 2/2. An empty list of filters accepts none.
    const isWanted = ({ vendorId, productId }: Device) =>
      options.filters.some(
        (filter) => (filter.vendorId ?? vendorId) === vendorId && (filter.productId ?? productId) === productId,
      );
    const wanted = found.find(isWanted);
    if (!wanted) throw new DOMException("No device selected.", "NotFoundError");
    return wanted;
  };
};
