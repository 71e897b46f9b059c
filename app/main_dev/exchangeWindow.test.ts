/*
 * Drives `createExchangeWindow` with test windows, on which the events of Electron are emitted by
 * hand. The first test follows one exchange window through its life: it appears, opens links,
 * reloads, is replaced by a second window and closed. The other checks how a window appears,
 * depending on `isUsed`.
 */
import { expect, it, vi } from "vitest";
import { TestWindow } from "#test/mainProcess/testWindows.ts";
import { createExchangeWindow } from "./exchangeWindow.ts";

it("shows the exchange's page in a new window each time, and opens its links elsewhere", async () => {
  const windows: TestWindow[] = [];
  const openExternal = vi.fn();
  const open = async () => {
    windows.push(new TestWindow());
    return windows[windows.length - 1].asWindow;
  };
  const exchange = createExchangeWindow(open, openExternal, () => true);

  await exchange.show("127.0.0.1:5760");
  const [first] = windows;
  expect(first.isShown).toBe(false);
  first.emit("ready-to-show");
  expect(first.isShown).toBe(true);

  const { contents } = first;
  const openLink = (url: string) => expect(contents.openHandler({ url } as never)).toEqual({ action: "deny" });
  openLink("https://without.click.example");
  contents.emit("input-event", {}, { type: "mouseDown" });
  first.emit("blur");
  // The window lost the focus after the click, which therefore no longer counts, however little
  // time has passed.
  openLink("https://later.example");
  contents.emit("input-event", {}, { type: "mouseDown" });
  openLink("https://help.example");
  // The link before has used up the click.
  openLink("https://second.example");
  expect(openExternal.mock.calls).toEqual([["https://help.example"]]);
  const preventDefault = vi.fn();
  contents.emit("before-input-event", { preventDefault }, { type: "keyDown", key: "F5" });
  contents.emit("before-input-event", { preventDefault }, { type: "keyDown", key: "a" });
  // One load comes from `show` and one from F5; the plain letter is left to the page.
  expect([contents.loads, preventDefault.mock.calls.length]).toEqual([2, 1]);

  const closed = vi.fn();
  first.on("closed", closed);
  await exchange.show("127.0.0.1:5760");
  expect([closed.mock.calls.length, windows[1].contents.loads]).toEqual([1, 1]);

  const closedToo = vi.fn();
  windows[1].on("closed", closedToo);
  exchange.close();
  // The "closed" event of the first call has cleared `current`, so this call finds no window.
  exchange.close();
  expect(closedToo).toHaveBeenCalledOnce();
});

it.each([true, false])("takes the keyboard only while the user works with the application: %s", async (isUsed) => {
  // Both ways to appear are replaced, so that the test sees which one was taken.
  const window = Object.assign(new TestWindow(), { show: vi.fn(), showInactive: vi.fn() });
  const exchange = createExchangeWindow(
    async () => window.asWindow,
    () => {},
    () => isUsed,
  );
  await exchange.show("127.0.0.1:5760");
  window.emit("ready-to-show");
  expect([window.show.mock.calls.length, window.showInactive.mock.calls.length]).toEqual(isUsed ? [1, 0] : [0, 1]);
});
