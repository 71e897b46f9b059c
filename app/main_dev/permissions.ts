/** The permissions of pages. By default, Electron grants all of them. */
import type { App, Session, WebContents } from "electron";

const LEDGER_VENDOR = 0x2c97;

/** Copying an address, and the USB access for a Ledger, which `setDevicePermissionHandler` limits further. */
const allowedPermissions: readonly string[] = ["clipboard-sanitized-write", "usb"];

type Permissions = Pick<
  Session,
  "setPermissionRequestHandler" | "setPermissionCheckHandler" | "setDevicePermissionHandler" | "setSpellCheckerEnabled"
>;

export const restrictPermissions = (session: Permissions): void => {
  session.setPermissionRequestHandler((_contents, permission, answer) =>
    answer(allowedPermissions.includes(permission)),
  );
  session.setPermissionCheckHandler((_contents, permission) => allowedPermissions.includes(permission));
  session.setDevicePermissionHandler(
    ({ deviceType, device }) => deviceType === "usb" && "vendorId" in device && device.vendorId === LEDGER_VENDOR,
  );
  // the spell checker would download a dictionary without asking the request filter
  session.setSpellCheckerEnabled(false);
};

/** WebRTC sends packets without asking the request filter or the proxy. */
export const keepPacketsIn = (app: Pick<App, "on">): void => {
  app.on("web-contents-created", (_event, contents) => contents.setWebRTCIPHandlingPolicy("disable_non_proxied_udp"));
};

/** Prevents navigation: any other document in the same window would get access to the page's bridge. */
export const forbidNavigation = (
  contents: Pick<WebContents, "on" | "setWindowOpenHandler">,
  isAllowed: (url: string) => boolean = () => false,
): void => {
  contents.on("will-navigate", (event) => {
    if (!isAllowed(event.url)) event.preventDefault();
  });
  contents.setWindowOpenHandler(() => ({ action: "deny" }));
};
