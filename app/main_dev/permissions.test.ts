import { EventEmitter } from "node:events";
import type { App, Session, WebContents } from "electron";
import { expect, it, vi } from "vitest";
import { TestContents } from "#test/mainProcess/testWindows.ts";
import { forbidNavigation, keepPacketsIn, restrictPermissions } from "./permissions.ts";

it("denies every permission but copying and a Ledger", () => {
  const session = {
    setPermissionRequestHandler: vi.fn(),
    setPermissionCheckHandler: vi.fn(),
    setDevicePermissionHandler: vi.fn(),
    setSpellCheckerEnabled: vi.fn(),
  };
  restrictPermissions(session as unknown as Session);
  const [[request]] = session.setPermissionRequestHandler.mock.calls;
  const [[check]] = session.setPermissionCheckHandler.mock.calls;
  const isGranted = (permission: string) => {
    const answer = vi.fn();
    request(null, permission, answer);
    return [answer.mock.calls[0][0], check(null, permission)];
  };
  expect(isGranted("clipboard-sanitized-write")).toEqual([true, true]);
  for (const permission of ["clipboard-read", "media", "geolocation", "notifications", "openExternal", "hid"])
    expect(isGranted(permission), permission).toEqual([false, false]);

  const [[allowsDevice]] = session.setDevicePermissionHandler.mock.calls;
  expect(allowsDevice({ deviceType: "usb", device: { vendorId: 0x2c97 } })).toBe(true);
  expect(allowsDevice({ deviceType: "usb", device: { vendorId: 1 } })).toBe(false);
  expect(allowsDevice({ deviceType: "hid", device: { vendorId: 0x2c97 } })).toBe(false);
  expect(session.setSpellCheckerEnabled).toHaveBeenCalledWith(false);
});

it("lets no window send packets past the proxy", () => {
  const app = new EventEmitter();
  keepPacketsIn(app as unknown as App);
  const contents = { setWebRTCIPHandlingPolicy: vi.fn() };
  app.emit("web-contents-created", {}, contents);
  expect(contents.setWebRTCIPHandlingPolicy).toHaveBeenCalledWith("disable_non_proxied_udp");
});

it("keeps a page in its place, but for the addresses that it may go to", () => {
  const contents = new TestContents();
  forbidNavigation(contents as unknown as WebContents, (url) => url.startsWith("http://own/"));
  const isPrevented = (url: string) => {
    const preventDefault = vi.fn();
    contents.emit("will-navigate", { url, preventDefault });
    return preventDefault.mock.calls.length === 1;
  };
  expect([isPrevented("http://own/other"), isPrevented("file:///etc/passwd")]).toEqual([false, true]);
  expect(contents.openHandler({ url: "http://own/" } as never)).toEqual({ action: "deny" });
});
