/** The page's Trezor library: created when the first device is used, and kept as long as the page. */
import { trezord } from "#app/bridge.ts";
import type { TrezorConnect } from "#app/middleware/trezor/interface.ts";
import { type Command, ofApplication, type Session, type Step } from "#app/store/index.ts";
import { setDeviceListeners } from "./deviceEvents.ts";

const libraries = new WeakMap<Session, TrezorConnect>();

/** Undefined until a device has been used. */
export const existingTrezorLibrary = (): Step<TrezorConnect | undefined> =>
  ofApplication((_dispatch, _getState, application) => libraries.get(application));

export const trezorLibrary = (): Command<TrezorConnect> =>
  ofApplication((dispatch, getState, application) =>
    application.once("trezorLibrary", async () => {
      const existing = libraries.get(application);
      if (existing) return existing;
      // loaded on first use, since the schema of its messages would slow the page's start
      const { createTrezorConnect } = await import("#app/middleware/trezor/connect.ts");
      const library = createTrezorConnect((path, body) => trezord.request(path, body));
      setDeviceListeners(library, dispatch, getState, application);
      libraries.set(application, library);
      return library;
    }),
  );
