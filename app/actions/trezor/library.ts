/** The page's Trezor library: made when the first device is wanted, and kept for the life of the page. */
import { trezord } from "#app/bridge.ts";
import type { TrezorConnect } from "#app/middleware/trezor/interface.ts";
import { type Command, ofApplication, type Session, type Step } from "#app/store/index.ts";
import { setDeviceListeners } from "./deviceEvents.ts";

const libraries = new WeakMap<Session, TrezorConnect>();

/** Nothing while no device was wanted. */
export const existingTrezorLibrary = (): Step<TrezorConnect | undefined> =>
  ofApplication((_dispatch, _getState, application) => libraries.get(application));

export const trezorLibrary = (): Command<TrezorConnect> =>
  ofApplication((dispatch, getState, application) =>
    application.once("trezorLibrary", async () => {
      const existing = libraries.get(application);
      if (existing) return existing;
      // the page starts without the schema of its messages
      const { createTrezorConnect } = await import("#app/middleware/trezor/connect.ts");
      const library = createTrezorConnect((path, body) => trezord.request(path, body));
      setDeviceListeners(library, dispatch, getState, application);
      libraries.set(application, library);
      return library;
    }),
  );
