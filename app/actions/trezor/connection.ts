/** Enables and disables the support for Trezor devices: the vendor's bridge program, and the connection to it. */
import { trezord, wallet } from "#app/bridge.ts";
import { CODE_SITE } from "#app/constants/endpoints.ts";
import { EXTERNALREQUEST_TREZOR_BRIDGE } from "#app/constants/quelmont.ts";
import { errorMessage } from "#app/helpers/errors.ts";
import type { TrezorConnect } from "#app/middleware/trezor/interface.ts";
import { type Command, ofApplication, WalletClosed } from "#app/store/index.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { enqueue } from "../core/enqueue.ts";
import { getFeatures } from "./deviceCalls.ts";
import { existingTrezorLibrary, trezorLibrary } from "./library.ts";

/** The queue for starts, connections and stops, so that quickly toggling the support leaves none of them half done. */
const CONNECTION = "trezor connection";

const initTransport = (library: TrezorConnect, debug: boolean): Promise<void> =>
  library.init({
    connectSrc: "./",
    env: "web",
    lazyLoad: false,
    popup: false,
    transportReconnect: false,
    webusb: false,
    manifest: { email: "support@quelmont.invalid", appUrl: `${CODE_SITE}/tavrel/quelmont` },
    debug,
  });

/** Starts the bridge program; has no effect if it runs. */
const startProgram = (): Command =>
  ofApplication(async (dispatch) => {
    try {
      await trezord.start();
      dispatch({ type: "TRZ_TREZORD_STARTED" });
    } catch (error) {
      dispatch({ type: "TRZ_TREZORD_FAILED", error: errorMessage(error) });
      throw error;
    }
  });

/** Connects to the bridge program and its device. Without a device this fails; the failure is only dispatched. */
export const connect = (): Command =>
  ofApplication((dispatch, getState, application) =>
    enqueue(application, CONNECTION, async () => {
      const { enabled, connected, connectAttempt, initted, debug } = getState().trezor;
      if (!enabled || connected || connectAttempt) return;
      dispatch({ type: "TRZ_CONNECT_ATTEMPT" });
      try {
        await wallet.allowExternalRequest(EXTERNALREQUEST_TREZOR_BRIDGE);
        if (!initted) {
          // the program may have exited
          await dispatch(startProgram());
          await initTransport(await dispatch(trezorLibrary()), debug);
        }
        await dispatch(getFeatures());
      } catch (error) {
        dispatch({ type: "TRZ_CONNECT_FAILED", error: errorMessage(error) });
        if (error instanceof WalletClosed) return;
        // shown where the device is needed: most of a wallet works without it
        if ((await trezord.needsUdevRules()).needs) dispatch({ type: "TRZ_UDEV_ERROR" });
        return;
      }
      dispatch({ type: "TRZ_CONNECT_SUCCESS" });
    }),
  );

/** Resolves once the bridge program runs; the connection continues in the background. */
export const enableTrezor = (): Command =>
  ofApplication(async (dispatch, _getState, application) => {
    dispatch({ type: "TRZ_TREZOR_ENABLED" });
    await enqueue(application, CONNECTION, () => dispatch(startProgram()));
    runInBackground(dispatch(connect()));
  });

export const disableTrezor = (): Command =>
  ofApplication(async (dispatch, _getState, application) => {
    dispatch({ type: "TRZ_TREZOR_DISABLED" });
    // cancels a running connection attempt, so that nobody waits for it
    dispatch(existingTrezorLibrary())?.dispose();
    await enqueue(application, CONNECTION, async () => {
      const library = dispatch(existingTrezorLibrary());
      if (library) {
        library.dispose();
        dispatch({ type: "TRZ_DEVICETRANSPORT_LOST" });
      }
      await trezord.stop();
    });
  });
