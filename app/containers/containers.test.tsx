// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { ofApplication } from "#app/store/index.ts";
import { drawPage } from "#test/page/draw.tsx";
import { App } from "./App/App.tsx";

/**
 * Holds the first argument of each bridge call under the method's name, so that a test can later
 * call a handler as the main process would. It is hoisted because vi.mock is moved above the
 * imports, and its factory needs the map by then.
 */
const asked = vi.hoisted(() => new Map<string, () => unknown>());
vi.mock("#app/bridge.ts", () => {
  const members = {
    // Reading a property of the wallet yields a recording function, so bridge methods need no list
    // here. A repeated call replaces the earlier entry.
    get: (_: object, name: string) => (handler: () => unknown) => {
      asked.set(name, handler);
      return name === "getServiceEndpoints" ? {} : undefined;
    },
  };
  return { wallet: new Proxy({}, members), dex: {} };
});
// Starting does nothing here, and shutting down is reduced to its two actions. SESSION_ENDED comes
// while the shutdown is still running, which the test of the finished request relies on.
vi.mock("#app/actions/application/applicationLife.ts", () => ({
  quelmontInit: () => () => {},
  shutdownApp: () =>
    ofApplication(async (dispatch) => {
      dispatch({ type: "SHUTDOWN_REQUESTED" });
      dispatch({ type: "SESSION_ENDED" });
    }),
}));

beforeEach(() => {
  vi.useFakeTimers();
  // Never runs its callback, so work left for an idle moment does not start during a test.
  vi.stubGlobal("requestIdleCallback", () => 0);
});
afterEach(() => {
  // Unmounts while the fake clock is still installed, so that timers cleared on unmount belong to
  // the clock that created them.
  cleanup();
  vi.useRealTimers();
});

/** The page listens after its first paint, which never comes here. */
const waitForListeners = () => vi.advanceTimersByTimeAsync(1000);

/**
 * Handlers are registered only when the 1000 ms paint timeout has passed. A handler that is absent
 * is skipped silently, so the assertions after this call must notice it.
 */
const ask = async (question: string) => {
  await waitForListeners();
  act(() => void asked.get(question)?.());
};

it("closes on request, unless that would interrupt something that is running", async () => {
  const { store } = drawPage(<App />, { state: { vsp: { ticketAutoBuyerRunning: true } } });
  await ask("onCheckCanClose");
  expect(screen.getByRole("dialog", { name: "Auto Ticket Buyer Still Running" })).toBeTruthy();
  expect(store.getState().daemon.shutdownRequested).toBe(false);
  // Once the ticket buyer stops, the dialog goes away by itself, but closing has to be requested
  // again.
  act(() => void store.dispatch({ type: "STOPTICKETBUYER_SUCCESS" }));
  expect(screen.queryByRole("dialog")).toBeNull();
  await ask("onCheckCanClose");
  expect(store.getState().daemon.shutdownRequested).toBe(true);
});

it("closes on request also after a wallet was closed that was open before the page listened", async () => {
  const { store } = drawPage(<App />);
  // The session opens before the listeners are registered and ends afterwards; the request must
  // not depend on that session.
  act(() => void store.dispatch({ type: "SESSION_OPENED" }));
  await waitForListeners();
  act(() => void store.dispatch({ type: "SESSION_ENDED" }));
  await ask("onCheckCanClose");
  expect(store.getState().daemon.shutdownRequested).toBe(true);
});

it("counts as finished when the wallet's session ends with it", async () => {
  const { store } = drawPage(<App />);
  act(() => void store.dispatch({ type: "SESSION_OPENED" }));
  await waitForListeners();
  // otherwise the caller would report a failure
  await act(() => expect(asked.get("onCheckCanClose")?.()).resolves.toBeUndefined());
});

it("shows the About dialog, unless a dialog is already open", async () => {
  const { store } = drawPage(<App />);
  await ask("onShowAboutModal");
  expect(screen.getByRole("dialog", { name: "Quelmont" })).toBeTruthy();
  // The second request finds a dialog open and must change nothing, so a single Escape is enough
  // to clear both the dialog and its flag.
  await ask("onShowAboutModal");
  fireEvent.keyDown(document.body, { key: "Escape" });
  expect([screen.queryByRole("dialog"), store.getState().control.aboutModalMacOSVisible]).toEqual([null, false]);
});

// Both limits are inclusive: 768 still puts the bar at the bottom and 1179 still reduces it, while
// one pixel more changes the layout.
it.each([
  { width: 768, layout: { expandSideBar: false, sidebarOnBottom: true } },
  { width: 769, layout: { expandSideBar: false, sidebarOnBottom: false } },
  { width: 1179, layout: { expandSideBar: false, sidebarOnBottom: false } },
  { width: 1180, layout: { expandSideBar: true, sidebarOnBottom: false } },
])("shortly after the window became $width wide, the side bar has the layout $layout", ({ width, layout }) => {
  const { store } = drawPage(<App />, { state: { sidebar: { expandSideBar: true, sidebarOnBottom: true } } });
  // Lets the placement that starts on mount finish. Until its 200 ms are over, a resize event is
  // ignored.
  act(() => void vi.advanceTimersByTime(200));
  vi.stubGlobal("innerWidth", 500);
  fireEvent(window, new Event("resize"));
  // The width changes after the event but within the pause. The layout must follow the width read
  // when the pause ends, not the 500 at the event.
  vi.stubGlobal("innerWidth", width);
  act(() => void vi.advanceTimersByTime(200));
  expect(store.getState().sidebar).toEqual(layout);
});

it("a link without an address has no effect, and no link opens a window", () => {
  drawPage(<App />);
  // Sits outside the rendered app, which works because the listeners are on the window.
  const link = document.body.appendChild(document.createElement("a"));
  // false if the default action was prevented
  expect([
    fireEvent.click(link),
    fireEvent(link, new MouseEvent("auxclick", { bubbles: true, cancelable: true })),
  ]).toEqual([false, false]);
  link.href = "#there";
  expect(fireEvent.click(link)).toBe(true);
});

it("starts with the first screens", () => {
  const { history } = drawPage(<App />, { path: "/" });
  // Compares only the beginning, because the start routes may redirect further to an open
  // question.
  expect(history.location.pathname).toMatch(/^\/getstarted/);
});
