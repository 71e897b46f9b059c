/** Changes the settings of a Trezor. Each command dispatches its outcome and never throws. */
import { MODEL1_TAVREL_HOMESCREEN, MODELT_TAVREL_HOMESCREEN } from "#app/constants/trezor.ts";
import { DeviceError } from "#app/helpers/deviceError.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { logFailure } from "../core/backgroundWork.ts";
import { holdWalletOpen } from "../core/walletChanges.ts";
import { deviceRun, getFeatures, noDevice, type Operation } from "./deviceCalls.ts";

/** Toggles one of the device's settings, then reads the new value from the device. Returns the device's label. */
const toggle =
  (operation: Operation<object>): Command<string> =>
  async (dispatch) => {
    // The setting is changed before the features are read, so the label returned here comes from a
    // device that already has the new value. If the operation fails, the read is skipped and the
    // error goes on to the caller.
    await dispatch(deviceRun(operation));
    const { label } = await dispatch(getFeatures());
    return label;
  };

/**
 * Removes the PIN when the store knows of one, and otherwise has the device set one.
 */
export const togglePinProtection = (): Command => async (dispatch, getState) => {
  // Holds the old state, unlike the two toggles below, which compute the new one. With
  // pinProtection true the device is told remove: true; with false or undefined it's told remove:
  // false, so an unknown state counts as no PIN.
  const clearProtection = Boolean(getState().trezor.pinProtection);
  const toggling = runRequest(dispatch, "TRZ_TOGGLEPINPROTECTION", async () => {
    const changePin: Operation<object> = (library, device) => library.changePin({ device, remove: clearProtection });
    return { clearProtection, deviceLabel: await dispatch(toggle(changePin)) };
  });
  await logFailure(toggling);
};

export const togglePassPhraseProtection = (): Command => async (dispatch, getState) => {
  // The wanted state, fixed before the request starts, so that what is asked of the device and
  // what is reported as the outcome can't differ. An undefined setting counts as off and is
  // switched on.
  const use_passphrase = !getState().trezor.passphraseProtection;
  const toggling = runRequest(dispatch, "TRZ_TOGGLEPASSPHRASEPROTECTION", async () => {
    const apply: Operation<object> = (library, device) => library.applySettings({ device, use_passphrase });
    return { enablePassphraseProtection: use_passphrase, deviceLabel: await dispatch(toggle(apply)) };
  });
  await logFailure(toggling);
};

export const togglePassphraseOnDevice = (): Command => async (dispatch, getState) => {
  // The name is also the key of the setting sent to the library, through the shorthand property
  // below. Renaming the variable alone would send another setting.
  const passphrase_always_on_device = !getState().trezor.passphraseOnDeviceProtection;
  const toggling = runRequest(dispatch, "TRZ_TOGGLEPASSPHRASEONDEVICE", async () => {
    const apply: Operation<object> = (library, device) =>
      library.applySettings({ device, passphrase_always_on_device });
    return { enablePassphraseOnDevice: passphrase_always_on_device, deviceLabel: await dispatch(toggle(apply)) };
  });
  await logFailure(toggling);
};

export const changeToTavrelHomeScreen = (): Command => async (dispatch) => {
  const changing = runRequest(dispatch, "TRZ_CHANGEHOMESCREEN", async () => {
    const { model } = await dispatch(getFeatures());
    // The two models take different images, so the model is asked from the device first. Any value
    // but "T" gets the image of the model 1.
    const homescreen = model === "T" ? MODELT_TAVREL_HOMESCREEN : MODEL1_TAVREL_HOMESCREEN;
    return dispatch(deviceRun((library, device) => library.applySettings({ device, homescreen })));
  });
  await logFailure(changing);
};

/** Runs an operation that needs only a selected device. */
const onSelectedDevice =
  (operation: Operation<object>): Command<object> =>
  async (dispatch, getState) => {
    // Checked when the command is dispatched, not when it's built. The callers dispatch it inside
    // runRequest, so a missing device ends as a failed request.
    if (noDevice(getState)) throw new DeviceError("Device not connected");
    return dispatch(deviceRun(operation));
  };

/** Creates or restores the device's seed, and sets its label and protections. */
const setUp =
  (operation: Operation<object>): Command<object> =>
  async (dispatch) => {
    // The features are read after the device has its new seed and settings. They are the result of
    // the request, so the store learns of the new label and protections.
    await dispatch(onSelectedDevice(operation));
    return dispatch(getFeatures());
  };

export const changeLabel =
  (label: string): Command =>
  async (dispatch) => {
    const changing = runRequest(dispatch, "TRZ_CHANGELABEL", async () => {
      await dispatch(onSelectedDevice((library, device) => library.applySettings({ device, label })));
      // Reports the label that was asked for; unlike the toggles, this doesn't read it back from
      // the device.
      return { deviceLabel: label };
    });
    await logFailure(changing);
  };

export const wipeDevice = (): Command => async (dispatch) => {
  // Only builds the command. The device is reached when runRequest calls the function that
  // dispatches it.
  const wipe = onSelectedDevice((library, device) => library.wipeDevice({ device }));
  await logFailure(runRequest(dispatch, "TRZ_WIPEDEVICE", () => dispatch(wipe)));
};

/**
 * Shared by recovery and initialization, so a device starts without PIN and passphrase either way.
 * The toggles above can add them later.
 */
const NEW_DEVICE = { passphrase_protection: false, pin_protection: false, label: "New TAV Trezor" };

export const recoverDevice = (): Command => async (dispatch) => {
  const options = { ...NEW_DEVICE, word_count: 24, enforce_wordlist: true, dry_run: false };
  const recover = setUp((library, device) => library.recoveryDevice({ device, ...options }));
  await logFailure(runRequest(dispatch, "TRZ_RECOVERDEVICE", () => dispatch(recover)));
};

export const initDevice = (): Command => async (dispatch) => {
  const reset = setUp((library, device) => library.resetDevice({ device, ...NEW_DEVICE, strength: 256 }));
  await logFailure(runRequest(dispatch, "TRZ_INITDEVICE", () => dispatch(reset)));
};

export const backupDevice = (): Command => async (dispatch) => {
  const backingUp = runRequest(dispatch, "TRZ_BACKUPDEVICE", async () => {
    const { needs_backup, unfinished_backup } = await dispatch(getFeatures());
    // Checked first, because an interrupted backup is the more serious state: a device with
    // unfinished_backup true and needs_backup false is reported as unrecoverable, not as already
    // backed up.
    if (unfinished_backup) throw new DeviceError("backup in unrecoverable state");
    if (!needs_backup) throw new DeviceError("already backed up");
    // Deliberately not awaited here. The promise has to reach holdWalletOpen while the device is
    // still showing the words; after an await there would be nothing left to hold the wallet open
    // for.
    const showingWords = dispatch(deviceRun((library, device) => library.backupDevice({ device })));
    // a cancelled backup can't be repeated: the device shows its words only once
    dispatch(holdWalletOpen(showingWords));
    return showingWords;
  });
  await logFailure(backingUp);
};
