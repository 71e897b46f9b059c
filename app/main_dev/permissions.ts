/** The permissions of pages. By default, Electron grants all of them. */
import { basename } from "node:path";
import type { App, Session, WebContents } from "electron";
import { log, logError } from "./logging.ts";
import { isPage } from "./pages.ts";

const LEDGER_VENDOR = 0x2c97;

type Permissions = Pick<
  Session,
  | "setPermissionRequestHandler"
  | "setPermissionCheckHandler"
  | "setDevicePermissionHandler"
  | "setSpellCheckerEnabled"
  | "setSpellCheckerLanguages"
>;

/**
 * The wallet's pages may access a Ledger, but no other device. They copy through the bridge, and the exchange's page
 * through `copies.ts`: Chromium checks the focus only when a page begins to copy, so the page could replace what the user copies in
 * other programs later.
 */
export const WALLET_PERMISSIONS = ["usb"];

/** Allows the session's pages nothing else. */
export const restrictPermissions = (session: Permissions, allowed: readonly string[]): void => {
  session.setPermissionRequestHandler((_contents, permission, answer) => answer(allowed.includes(permission)));
  session.setPermissionCheckHandler((_contents, permission) => allowed.includes(permission));
  session.setDevicePermissionHandler(
    ({ deviceType, device }) =>
      allowed.includes("usb") && deviceType === "usb" && "vendorId" in device && device.vendorId === LEDGER_VENDOR,
  );
  // the spell checker would download a dictionary without asking the request filter
  session.setSpellCheckerEnabled(false);
  session.setSpellCheckerLanguages([]);
};

const prevent = (event: { preventDefault: () => void }) => event.preventDefault();

/**
 * Whether a page may go to a URL: only within its web site. The application's own pages have no links to each other. A `blob:`
 * URL has the page's origin, too, but its document would have no permissions policy.
 */
const isSameSite = ({ mainFrame: { origin } }: WebContents, url: string): boolean =>
  /^https?:/.test(url) && URL.canParse(url) && new URL(url).origin === origin;

/** Restricts the pages of all windows. */
export const guardPages = (app: Pick<App, "on">): void => {
  app.on("web-contents-created", (_event, contents) => {
    // it would send packets without asking the request filter or the proxy
    contents.setWebRTCIPHandlingPolicy("disable_non_proxied_udp");
    contents.setWindowOpenHandler(() => ({ action: "deny" }));
    contents.on("will-navigate", (event) => {
      if (!isSameSite(contents, event.url)) event.preventDefault();
    });
    // a document without an origin would get a process of its own, whose file dialogs and drags `refuseFiles` doesn't see
    contents.on("will-frame-navigate", (event) => {
      if (event.url.startsWith("blob:null/")) event.preventDefault();
    });
    // a page could move its window, and with it a button of the confirmation view under the pointer
    contents.on("content-bounds-updated", prevent);
  });
};

/**
 * Keeps the page from opening file dialogs of its own, which take clicks at once. Those of the bridge wait until the user no
 * longer clicks. Also ends every drag: another program could get a file of the page's choice in place of what the user drags.
 */
export const refuseFiles = async ({ debugger: chromium }: Pick<WebContents, "debugger">): Promise<void> => {
  chromium.attach("1.3");
  chromium.on("message", (_event, method) => {
    if (method !== "Input.dragIntercepted") return;
    // until then, the page would get no clicks
    const end = { type: "dragCancel", x: 0, y: 0, data: { items: [], dragOperationsMask: 0 } };
    chromium.sendCommand("Input.dispatchDragEvent", end).catch((error) => logError("Error ending a drag", error));
  });
  // at once, since the page could delay its answer to the first command
  await Promise.all([
    chromium.sendCommand("Page.enable"),
    chromium.sendCommand("Page.setInterceptFileChooserDialog", { enabled: true }),
    chromium.sendCommand("Input.setInterceptDrags", { enabled: true }),
  ]);
};

/** Runs a script in the page and its frames before their own ones. Call this after `refuseFiles`. */
export const runFirst = ({ debugger: chromium }: Pick<WebContents, "debugger">, source: string): Promise<unknown> =>
  // the page's process starts with its first document, which would not be a new one for this command
  chromium.sendCommand("Page.addScriptToEvaluateOnNewDocument", { source, runImmediately: true });

/** The pause before a crashed page is loaded again: it may crash at once. */
const RELOAD_PAUSE_MS = 1000;

/**
 * Loads a page again when it has crashed, when an empty document has replaced it, or when it has taken another file's address,
 * which the next reload would load: the new document would have the page's bridge. No event can prevent these.
 *
 * @param isUsed  whether the page's window has the keyboard, which the page takes from other programs when it is loaded after
 *   a crash
 */
export const keepPage = (contents: WebContents, page: string, isUsed = () => true): void => {
  const load = () => {
    contents.loadURL(page).catch((error) => logError("Error loading a page again", error));
  };
  const restore = (url: string) => {
    if (!isPage(page, url)) load();
  };
  // its policy allows no frames, but doesn't hold for those in the error page that a refused one shows
  contents.on("will-frame-navigate", (event) => {
    if (!event.isMainFrame) event.preventDefault();
  });
  contents.on("did-navigate", (_event, url) => restore(url));
  contents.on("did-navigate-in-page", (_event, url, isMainFrame) => {
    if (isMainFrame) restore(url);
  });
  contents.on("did-fail-load", (_event, _code, _text, url, isMainFrame) => {
    if (isMainFrame) restore(url);
  });
  const replaceCrashed = () => {
    if (contents.isDestroyed() || !contents.isCrashed()) return;
    // not its last address, which it may have changed
    if (isUsed()) load();
    else setTimeout(replaceCrashed, RELOAD_PAUSE_MS);
  };
  contents.on("render-process-gone", (_event, { reason }) => {
    log("error", `The page ${basename(page)} is gone: ${reason}`);
    setTimeout(replaceCrashed, RELOAD_PAUSE_MS);
  });
};
