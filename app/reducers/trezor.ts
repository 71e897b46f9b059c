/** Trezor support: the device and its protections, its prompts, and the operation that runs on it. */
import {
  type Bare,
  type Failure,
  none,
  type Requests,
  type Rules,
  request,
  type StateOf,
  slice,
} from "./core/slice.ts";

/** Sends the user's answer to the device, or cancels. The answer itself never reaches the store. */
export type DeviceAnswer = (cancelled: unknown, answer?: string) => void;

/**
 * Each field may be absent, null or set, and `TRZ_GETFEATURES_SUCCESS` copies it without a
 * default. Readers of the protections in the state must therefore expect undefined and null
 * besides true and false.
 */
export type DeviceFeatures = {
  pin_protection?: boolean | null;
  passphrase_protection?: boolean | null;
  passphrase_always_on_device?: boolean | null;
  label?: string | null;
};

/**
 * Spread into the initial state, into `NO_DEVICE` and into `TRZ_WALLET_CLOSED`, so a protection
 * added here is forgotten in all of these places. Unknown is not the same as switched off: false
 * is stored only when the device reported it.
 */
const UNKNOWN_PROTECTIONS = {
  pinProtection: none<boolean | null>(),
  passphraseProtection: none<boolean | null>(),
  passphraseOnDeviceProtection: none<boolean | null>(),
};

/**
 * Spread wherever a toggle can be broken off: when the transport is lost, when the wallet closes
 * and when an operation is cancelled. Otherwise a flag set by an `_ATTEMPT` would stay true if
 * neither success nor failure followed.
 */
const NO_TOGGLE = {
  performingTogglePinProtection: false,
  performingTogglePassphraseProtection: false,
  performingTogglePassphraseOnDeviceProtection: false,
};

/**
 * Each prompt is a pair of a flag and the callback that answers it, and the rules below set and
 * clear the two together. The callbacks are functions held in the state, so this part of it can't
 * be serialised.
 */
const NO_PROMPT = {
  waitingForPin: false,
  pinCallBack: none<DeviceAnswer>(),
  waitingForPassPhrase: false,
  passPhraseCallBack: none<DeviceAnswer>(),
  waitingForWord: false,
  wordCallBack: none<DeviceAnswer>(),
};

/**
 * The group decides who resets a field. `connected` and the protections belong to the application,
 * so closing the wallet doesn't clear them by itself, and `TRZ_WALLET_CLOSED` has to name them.
 */
const fields = {
  /** These fields are kept when a session starts, because a device is chosen before its wallet opens. */
  application: {
    enabled: false,
    debug: false,
    trezordStarted: false,
    /** why the bridge program doesn't start */
    trezordError: none<string>(),
    connectAttempt: false,
    /** the system lacks the udev rules that give access to the device */
    udevError: false,
    initted: false,
    connected: false,
    /** "bootloader" for a device in that mode */
    device: none<string | null>(),
    deviceLabel: none<string | null>(),
    /** The number of calls that the device has not answered yet, including those that wait for the user. */
    openCalls: 0,
    ...UNKNOWN_PROTECTIONS,
  },
  /** These fields are reset when the wallet closes. */
  wallet: {
    performingOperation: false,
    ...NO_PROMPT,
    ...NO_TOGGLE,
    /** the device has finished, and the user still has to confirm the message about it */
    enablePassphraseProtection: false,
    confirmingTogglePassphrase: false,
    performingRecoverDevice: false,
    performingUpdate: false,
    performingBackup: false,
    walletCreationMasterPubkeyAttempt: false,
  },
};

/**
 * Derived from the initial values, so a new field is declared once, in `fields`. Where the initial
 * value alone doesn't show the type, `none` carries it.
 */
export type TrezorState = StateOf<typeof fields>;

type SelectedDevice = { device?: string | null; deviceLabel?: string | null };

/**
 * The families bring the action names of a request with what they carry, and the last part adds
 * the single actions. The rules below are checked against this map, so a rule can read only what
 * is declared here for its action.
 */
export type TrezorPayloads = Requests<
  | "SIGNTX"
  | "TRZ_BACKUPDEVICE"
  | "TRZ_CHANGEHOMESCREEN"
  | "TRZ_WIPEDEVICE"
  | "TRZ_INITDEVICE"
  | "TRZ_RECOVERDEVICE"
  | "TRZ_UPDATEFIRMWARE"
  | "TRZ_GETWALLETCREATIONMASTERPUBKEY"
> &
  Requests<"TRZ_CHANGELABEL", { deviceLabel: string }> &
  Requests<"TRZ_TOGGLEPINPROTECTION", { clearProtection?: boolean; deviceLabel?: string | null }> &
  Requests<"TRZ_TOGGLEPASSPHRASEPROTECTION", { enablePassphraseProtection: boolean; deviceLabel?: string | null }> &
  Requests<"TRZ_TOGGLEPASSPHRASEONDEVICE", { enablePassphraseOnDevice: boolean; deviceLabel?: string | null }> & {
    TRZ_TREZOR_ENABLED: Bare;
    TRZ_TREZOR_DISABLED: Bare;
    TRZ_TREZORD_STARTED: Bare;
    TRZ_TREZORD_FAILED: { error: string };
    TRZ_CONNECT_ATTEMPT: Bare;
    TRZ_CONNECT_SUCCESS: Bare;
    TRZ_CONNECT_FAILED: Failure;
    TRZ_UDEV_ERROR: Bare;
    TRZ_DEVICETRANSPORT_START: Bare;
    TRZ_DEVICETRANSPORT_LOST: Failure;
    TRZ_NOCONNECTEDDEVICE: Bare;
    TRZ_CALL_STARTED: Bare;
    TRZ_CALL_ENDED: Bare;
    TRZ_WALLET_CLOSED: Bare;
    TRZ_SELECTEDDEVICE_CHANGED: SelectedDevice;
    TRZ_LOADDEVICE: SelectedDevice;
    TRZ_GETFEATURES_SUCCESS: { features?: DeviceFeatures };
    TRZ_PIN_REQUESTED: { pinCallBack: DeviceAnswer };
    TRZ_PIN_ENTERED: Bare;
    TRZ_PIN_CANCELED: Failure;
    TRZ_PASSPHRASE_REQUESTED: { passPhraseCallBack: DeviceAnswer };
    TRZ_PASSPHRASE_ENTERED: Bare;
    TRZ_PASSPHRASE_CANCELED: Failure;
    TRZ_WORD_REQUESTED: { wordCallBack: DeviceAnswer };
    TRZ_WORD_ENTERED: Bare;
    TRZ_CANCELOPERATION_SUCCESS: Bare;
    TRZ_TOGGLEPASSPHRASEPROTECTION_CONFIRMED: Bare;
    TRZ_CANCELOPERATION_FAILED: Failure;
    TRZ_WORD_CANCELED: Failure;
  };

/**
 * The label becomes an empty string here, while the device and its protections become undefined.
 * `initted` is left out on purpose of the two uses: a missing device keeps it, and only a lost
 * transport sets it to false as well.
 */
const NO_DEVICE = { device: undefined, deviceLabel: "", ...UNKNOWN_PROTECTIONS, connected: false };
/**
 * Shared by the entered and the cancelled PIN, because the prompt ends in both cases. It also ends
 * `performingOperation`, but leaves an operation's own flag, such as `performingUpdate`, to the
 * rows of that operation.
 */
const PIN_DONE = { waitingForPin: false, pinCallBack: undefined, performingOperation: false };
/**
 * Only the fields of this prompt are named, so a PIN or word prompt that is open at the same time
 * keeps its flag and callback.
 */
const PASSPHRASE_DONE = { waitingForPassPhrase: false, passPhraseCallBack: undefined, performingOperation: false };
/**
 * `performingRecoverDevice` is not touched, so a recovery that asks for several words stays marked
 * between one answer and the next request.
 */
const WORD_DONE = { waitingForWord: false, wordCallBack: undefined, performingOperation: false };

// a device that can be selected can be reached
const selected = ({ device, deviceLabel }: SelectedDevice) => ({ device, deviceLabel, udevError: false });

/** Three rows of an operation that has its own flag besides `performingOperation`. */
const operation = <Family extends string, Mark extends keyof TrezorState>(family: Family, mark: Mark) => {
  // Both flags move together. For `TRZ_UPDATEFIRMWARE` with `performingUpdate`, `marked(true)`
  // gives `{ performingOperation: true, performingUpdate: true }`, and `marked(false)` sets both
  // back.
  const marked = (isRunning: boolean): Partial<TrezorState> => ({ performingOperation: isRunning, [mark]: isRunning });
  // TypeScript widens computed keys like these to plain strings. The cast restores the three exact
  // names, which the check of the rules against `TrezorPayloads` needs.
  return {
    [`${family}_ATTEMPT`]: marked(true),
    [`${family}_SUCCESS`]: marked(false),
    [`${family}_FAILED`]: marked(false),
  } as Record<`${Family}_${"ATTEMPT" | "SUCCESS" | "FAILED"}`, Partial<TrezorState>>;
};

/**
 * A row is either a fixed set of changes or a function of the action and the current state. Later
 * keys replace earlier ones, so `TRZ_TOGGLEPASSPHRASEPROTECTION_SUCCESS` must stay below the
 * spread of its family. Above it, the general row would win, and `performingOperation` would end
 * before the user has confirmed.
 */
export const trezor = slice(fields, {
  TRZ_TREZOR_ENABLED: { enabled: true },
  TRZ_TREZOR_DISABLED: { enabled: false, trezordStarted: false },
  TRZ_TREZORD_STARTED: { trezordStarted: true, trezordError: undefined },
  // The error is already a string, so it is stored as it comes. It stays until
  // `TRZ_TREZORD_STARTED` clears it.
  TRZ_TREZORD_FAILED: ({ error }) => ({ trezordError: error }),
  TRZ_CONNECT_ATTEMPT: { connectAttempt: true },
  TRZ_CONNECT_SUCCESS: { connectAttempt: false, udevError: false },
  TRZ_CONNECT_FAILED: { connectAttempt: false },
  TRZ_UDEV_ERROR: { udevError: true },
  TRZ_DEVICETRANSPORT_START: { initted: true, connected: true },
  TRZ_DEVICETRANSPORT_LOST: { ...NO_DEVICE, ...NO_TOGGLE, initted: false, performingOperation: false },
  TRZ_NOCONNECTEDDEVICE: NO_DEVICE,
  // A count and not a flag, because calls can overlap: with two calls it goes 0, 1, 2, and the
  // first answer brings it to 1, which still means busy.
  TRZ_CALL_STARTED: (_action, { openCalls }) => ({ openCalls: openCalls + 1 }),
  // Nothing keeps the count from going below zero, so each start needs exactly one end. A lost
  // transport doesn't reset it either: calls that are open at that moment still have to report
  // their end.
  TRZ_CALL_ENDED: (_action, { openCalls }) => ({ openCalls: openCalls - 1 }),
  TRZ_WALLET_CLOSED: { ...UNKNOWN_PROTECTIONS, ...NO_TOGGLE, performingOperation: false, connected: false },
  TRZ_SELECTEDDEVICE_CHANGED: selected,
  TRZ_LOADDEVICE: selected,
  // The answer replaces all four values at once. Without `features` they all become undefined,
  // which means unknown and also removes the earlier label.
  TRZ_GETFEATURES_SUCCESS: ({ features }) => ({
    pinProtection: features?.pin_protection,
    passphraseProtection: features?.passphrase_protection,
    passphraseOnDeviceProtection: features?.passphrase_always_on_device,
    deviceLabel: features?.label,
  }),

  // The callback is kept so that the dialog can answer the device later. `PIN_DONE` drops it, and
  // the next prompt brings its own.
  TRZ_PIN_REQUESTED: ({ pinCallBack }) => ({ waitingForPin: true, pinCallBack, performingOperation: true }),
  TRZ_PIN_ENTERED: PIN_DONE,
  TRZ_PIN_CANCELED: PIN_DONE,
  // `performingOperation` has to be set again here, because an earlier prompt may have ended it.
  // With a PIN followed by a passphrase it goes true, false when the PIN is entered, and true
  // again with this request.
  TRZ_PASSPHRASE_REQUESTED: ({ passPhraseCallBack }) => ({
    waitingForPassPhrase: true,
    passPhraseCallBack,
    performingOperation: true,
  }),
  TRZ_PASSPHRASE_ENTERED: PASSPHRASE_DONE,
  TRZ_PASSPHRASE_CANCELED: PASSPHRASE_DONE,
  // A new request replaces the callback of the previous word, so an answer goes to the latest
  // request.
  TRZ_WORD_REQUESTED: ({ wordCallBack }) => ({ waitingForWord: true, wordCallBack, performingOperation: true }),
  TRZ_WORD_ENTERED: WORD_DONE,
  TRZ_WORD_CANCELED: WORD_DONE,
  TRZ_CANCELOPERATION_SUCCESS: {
    ...NO_PROMPT,
    ...NO_TOGGLE,
    performingRecoverDevice: false,
    performingOperation: false,
  },

  ...request("SIGNTX", "performingOperation"),
  ...request("TRZ_CHANGEHOMESCREEN", "performingOperation"),
  ...request("TRZ_CHANGELABEL", "performingOperation", { answer: "deviceLabel" }),
  ...request("TRZ_WIPEDEVICE", "performingOperation"),
  ...request("TRZ_INITDEVICE", "performingOperation"),
  ...operation("TRZ_RECOVERDEVICE", "performingRecoverDevice"),
  ...operation("TRZ_UPDATEFIRMWARE", "performingUpdate"),
  ...operation("TRZ_BACKUPDEVICE", "performingBackup"),
  ...operation("TRZ_TOGGLEPINPROTECTION", "performingTogglePinProtection"),
  ...operation("TRZ_TOGGLEPASSPHRASEONDEVICE", "performingTogglePassphraseOnDeviceProtection"),
  ...operation("TRZ_TOGGLEPASSPHRASEPROTECTION", "performingTogglePassphraseProtection"),
  // the device has finished, but the operation ends only when the user has confirmed the message
  TRZ_TOGGLEPASSPHRASEPROTECTION_SUCCESS: ({ enablePassphraseProtection }) => ({
    enablePassphraseProtection,
    performingTogglePassphraseProtection: false,
    confirmingTogglePassphrase: true,
  }),
  TRZ_TOGGLEPASSPHRASEPROTECTION_CONFIRMED: {
    performingOperation: false,
    performingTogglePassphraseProtection: false,
    confirmingTogglePassphrase: false,
  },
  ...request("TRZ_GETWALLETCREATIONMASTERPUBKEY", "walletCreationMasterPubkeyAttempt"),
} satisfies Rules<TrezorState, TrezorPayloads>);
