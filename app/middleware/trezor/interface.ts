/**
 * The page's interface to a Trezor, in the form of the vendor's own library: every call resolves, and a failure is the
 * `error` in its payload. `connect.ts` implements it.
 */
import type { TrezorSignRequest } from "#app/helpers/trezor.ts";

export type Response<Payload> = { payload: (Payload & { error?: undefined }) | { error: string } };

export type Features = {
  label: string;
  /** "1" or "T" */
  model: string;
  major_version: number;
  minor_version: number;
  patch_version: number;
  pin_protection: boolean;
  passphrase_protection: boolean;
  passphrase_always_on_device: boolean;
  needs_backup: boolean;
  unfinished_backup: boolean;
};

export type DevicePayload = {
  /** "acquired" once the device's features were read. */
  type: "acquired" | "unacquired";
  id: string;
  label: string;
  mode: "normal" | "bootloader";
};

export type TransportEvent = { type: "transport-start" } | { type: "transport-error"; payload: { error: string } };

export type DeviceEvent = { type: "device-connect" | "device-changed" | "device-disconnect"; payload: DevicePayload };

export type InterfaceEvent =
  | { type: "REQUEST_CONFIRMATION"; payload: { view: "no-backup" } }
  | { type: "REQUEST_PIN" | "REQUEST_PASSPHRASE" | "REQUEST_WORD" }
  | { type: "FIRMWARE_PROGRESS"; payload: { progress: number } };

/** The user's answers to the request events. */
export type Answers = {
  RECEIVE_CONFIRMATION: boolean;
  RECEIVE_PIN: string;
  RECEIVE_PASSPHRASE: { value: string; save: boolean };
  RECEIVE_WORD: string;
};
export type InterfaceAnswer = { [Type in keyof Answers]: { type: Type; payload: Answers[Type] } }[keyof Answers];

export type Events = { transport: TransportEvent; device: DeviceEvent; interface: InterfaceEvent };

/** The id of the device for a call, or "bootloader". No other device ever receives the call. */
type On = { device: string };
type Key = On & { path: readonly number[]; coin: string };

export type TrezorConnect = {
  /** Resolves once the connected devices have been reported. */
  init: (settings: InitSettings) => Promise<void>;
  /** Cancels everything without an event; `init` starts again. */
  dispose: () => void;
  on: <Name extends keyof Events>(name: Name, listener: (event: Events[Name]) => void) => void;
  uiResponse: (answer: InterfaceAnswer) => void;
  /** Cancels the running call, which then returns an error. */
  cancel: () => void;

  getFeatures: (call: On) => Promise<Response<Features>>;
  getAddress: (call: Key & { showOnTrezor: boolean }) => Promise<Response<{ address: string }>>;
  getPublicKey: (call: Key & { showOnTrezor: boolean }) => Promise<Response<{ xpub: string }>>;
  signTransaction: (call: On & TrezorSignRequest) => Promise<Response<{ serializedTx: string }>>;
  /** `message` is the hexadecimal text of its bytes. */
  signMessage: (call: Key & { message: string; hex: true }) => Promise<Response<{ signature: string }>>;
  changePin: (call: On & { remove: boolean }) => Promise<Response<object>>;
  applySettings: (
    call: On & {
      label?: string;
      use_passphrase?: boolean;
      passphrase_always_on_device?: boolean;
      /** As hexadecimal text. */
      homescreen?: string;
    },
  ) => Promise<Response<object>>;
  wipeDevice: (call: On) => Promise<Response<object>>;
  resetDevice: (
    call: On & { strength: number; label: string; pin_protection: boolean; passphrase_protection: boolean },
  ) => Promise<Response<object>>;
  recoveryDevice: (
    call: On & {
      word_count: number;
      label: string;
      pin_protection: boolean;
      passphrase_protection: boolean;
      enforce_wordlist: boolean;
      dry_run: boolean;
    },
  ) => Promise<Response<object>>;
  backupDevice: (call: On) => Promise<Response<object>>;
  firmwareUpdate: (call: On & { binary: ArrayBuffer }) => Promise<Response<object>>;
};

/** Settings that only the vendor's library needs; `connect.ts` ignores them. */
export type InitSettings = {
  connectSrc: string;
  env: "web";
  lazyLoad: boolean;
  popup: boolean;
  transportReconnect: boolean;
  webusb: boolean;
  manifest: { email: string; appUrl: string };
  debug: boolean;
};
