/**
 * Lets the exchange's page copy texts. Chromium's own functions ask for the focus and a click only when the page begins to copy: it
 * could exchange what the user copies in another program later, such as an address.
 */
import type { BrowserWindow, Clipboard } from "electron";
import { watchUse } from "./clicks.ts";
import { logError } from "./logging.ts";
import { runFirst } from "./permissions.ts";

const FUNCTION = "copyText";

const REPLACE_FUNCTIONS = `
  delete Document.prototype.execCommand;
  Clipboard.prototype.writeText = async (text) => ${FUNCTION}(String(text))`;

/** Once for each click or key press, and only while the window has the focus. Call this after `offerFiles`. */
export const offerCopying = (window: BrowserWindow, clipboard: Pick<Clipboard, "writeText">): void => {
  const { webContents: page } = window;
  const { debugger: chromium } = page;
  const takeUse = watchUse(window);
  chromium.on("message", (_event, method, { name, payload }) => {
    const isCopying = method === "Runtime.bindingCalled" && name === FUNCTION;
    if (isCopying && window.isFocused() && takeUse()) void clipboard.writeText(payload);
  });
  Promise.all([
    chromium.sendCommand("Runtime.enable"),
    chromium.sendCommand("Runtime.addBinding", { name: FUNCTION }),
    runFirst(page, REPLACE_FUNCTIONS),
  ]).catch((error) => logError("The exchange's page can't copy", error));
};
