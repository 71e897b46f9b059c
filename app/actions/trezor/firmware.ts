/** Installs a firmware file on a Trezor, which then restarts. */
import { fs } from "#app/bridge.ts";
import { DeviceError } from "#app/helpers/deviceError.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { logFailure } from "../core/backgroundWork.ts";
import { deviceRun, getFeatures } from "./deviceCalls.ts";
import { alertNoConnectedDevice, BOOTLOADER_MODE } from "./deviceEvents.ts";

export const updateFirmware =
  (path: string): Command =>
  async (dispatch, getState) => {
    const { performingUpdate, device: selected } = getState().trezor;
    // A second call during an update returns without starting a request, so the store receives no
    // outcome but that of the running update.
    if (performingUpdate) {
      console.log("already updating firmware");
      return;
    }
    const updating = runRequest(dispatch, "TRZ_UPDATEFIRMWARE", async () => {
      await dispatch(getFeatures());
      // Checked before the path is confirmed and read, so nobody is asked about a file that the
      // device couldn't take now.
      if (selected !== BOOTLOADER_MODE) throw new DeviceError("device must be in bootloader mode");
      await fs.confirmPath(path, "read");
      // The copy has a buffer of exactly the file's bytes. The buffer behind a Node Buffer can be
      // larger and shared with other data.
      const binary = Uint8Array.from(fs.readFileSync(path)).buffer;
      await dispatch(deviceRun((library, device) => library.firmwareUpdate({ device, binary })));
      // the restarted device may already be selected, under another id
      if (getState().trezor.device === BOOTLOADER_MODE) dispatch(alertNoConnectedDevice());
      return {};
    });
    await logFailure(updating);
  };
