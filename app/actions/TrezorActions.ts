/** Trezor devices. */
export * from "./trezor/trezorDevice.ts";
