/*
 * Calls the handlers that the permission code registers, and checks their answers or the page
 * loads that follow. For permissions, a fake session records the handlers, which are then called
 * directly. For `keepPage`, events are emitted on fake contents that count loads; after a crash,
 * fake timers stand for the pause, so they must be switched on before the crash.
 */
import type { Session, WebContents } from "electron";
import { expect, it, onTestFinished, vi } from "vitest";
import { TestContents } from "#test/mainProcess/testWindows.ts";
import { keepPage, restrictPermissions, WALLET_PERMISSIONS } from "./permissions.ts";

it.each([
  { page: "the wallet", allowed: WALLET_PERMISSIONS, usesLedger: true },
  { page: "the exchange", allowed: [], usesLedger: false },
])("allows $page a Ledger at most", ({ allowed, usesLedger }) => {
  const session = {
    setPermissionRequestHandler: vi.fn(),
    setPermissionCheckHandler: vi.fn(),
    setDevicePermissionHandler: vi.fn(),
    setSpellCheckerEnabled: vi.fn(),
    setSpellCheckerLanguages: vi.fn(),
  };
  restrictPermissions(session as unknown as Session, allowed);
  const [[request]] = session.setPermissionRequestHandler.mock.calls;
  const [[check]] = session.setPermissionCheckHandler.mock.calls;
  const isGranted = (permission: string) => {
    const answer = vi.fn();
    request(null, permission, answer);
    // A permission has two handlers, one for requests and one for checks, and they must agree.
    return [answer.mock.calls[0][0], check(null, permission)];
  };
  expect(isGranted("usb")).toEqual([usesLedger, usesLedger]);
  for (const permission of [
    "clipboard-sanitized-write",
    "clipboard-read",
    "media",
    "notifications",
    "openExternal",
    "hid",
  ])
    expect(isGranted(permission), permission).toEqual([false, false]);

  const [[allowsDevice]] = session.setDevicePermissionHandler.mock.calls;
  // Both the type and the vendor must match: the right vendor on "hid" is refused like another
  // vendor on "usb".
  expect(allowsDevice({ deviceType: "usb", device: { vendorId: 0x2c97 } })).toBe(usesLedger);
  expect(allowsDevice({ deviceType: "usb", device: { vendorId: 1 } })).toBe(false);
  expect(allowsDevice({ deviceType: "hid", device: { vendorId: 0x2c97 } })).toBe(false);
  expect(session.setSpellCheckerEnabled).toHaveBeenCalledWith(false);
});

it("loads a page again that another document has replaced", () => {
  const own = "https://page.example/";
  const contents = new TestContents(own);
  keepPage(contents as unknown as WebContents, own);
  contents.emit("did-navigate", {}, own);
  // A changed query or fragment is still the same page, and a failure in a frame doesn't concern
  // it, so nothing is loaded up to here.
  contents.emit("did-navigate-in-page", {}, `${own}?a#b`, true);
  contents.emit("did-fail-load", {}, -3, "", own, true);
  contents.emit("did-fail-load", {}, -300, "", "about:srcdoc", false);
  expect(contents.loads).toBe(0);
  // Each of these three events leaves the main frame at another address and causes one load.
  contents.emit("did-navigate", {}, "about:blank");
  contents.emit("did-navigate-in-page", {}, "https://page.example/other", true);
  contents.emit("did-fail-load", {}, -300, "", "about:srcdoc", true);
  expect(contents.loads).toBe(3);
});

it("loads a crashed page again, also when it crashes while it loads", () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const contents = new TestContents();
  keepPage(contents as unknown as WebContents, "/page.html");
  // The second round shows that a crash after a reload is handled like the first.
  for (const loads of [1, 2]) {
    contents.hasCrashed = true;
    contents.emit("render-process-gone", {}, { reason: "crashed" });
    vi.runAllTimers();
    expect(contents.loads).toBe(loads);
  }
});

it("loads a crashed page again only when its window has the keyboard", () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const contents = new TestContents();
  const isUsed = vi.fn(() => false);
  keepPage(contents as unknown as WebContents, "/page.html", isUsed);
  contents.hasCrashed = true;
  contents.emit("render-process-gone", {}, { reason: "crashed" });
  // With a pause of 1000 ms, the crashed page is looked at 60 times in this minute, and each time
  // only the timer is set again.
  vi.advanceTimersByTime(60_000);
  expect(contents.loads).toBe(0);
  // This has to come before `runAllTimers`, as the timer would otherwise renew itself without end.
  isUsed.mockReturnValue(true);
  vi.runAllTimers();
  expect(contents.loads).toBe(1);
});
