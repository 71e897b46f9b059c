import { expect, it, vi } from "vitest";
import { TestWindow } from "#test/mainProcess/testWindows.ts";
import { createExchangeWindow } from "./exchangeWindow.ts";

it("shows the exchange's page, in a new window after the user closed it", async () => {
  const windows: TestWindow[] = [];
  const openExternal = vi.fn();
  let isEnding = false;
  const exchange = createExchangeWindow(
    () => {
      windows.push(new TestWindow());
      return windows[windows.length - 1].asWindow;
    },
    openExternal,
    () => isEnding,
  );

  const [first] = windows;
  await exchange.show("127.0.0.1:5760");
  expect(first.isShown).toBe(false);
  first.emit("ready-to-show");
  expect(first.isShown).toBe(true);

  const { contents } = first;
  expect(contents.openHandler({ url: "https://help.example" } as never)).toEqual({ action: "deny" });
  expect(openExternal).toHaveBeenCalledWith("https://help.example");
  const preventDefault = vi.fn();
  contents.emit("before-input-event", { preventDefault }, { type: "keyDown", key: "F5" });
  contents.emit("before-input-event", { preventDefault }, { type: "keyDown", key: "a" });
  expect([contents.loads, preventDefault.mock.calls.length]).toEqual([2, 1]);

  first.emit("closed");
  await exchange.show("127.0.0.1:5760");
  expect(windows.map((window) => window.contents.loads)).toEqual([2, 1]);

  isEnding = true;
  windows[1].emit("closed");
  expect(windows.length).toBe(2);
});
