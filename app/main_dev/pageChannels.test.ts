/*
 * Runs the real registration of the channels against simulated pages and a simulated `ipcMain`.
 * Two contents, one for the wallet page and one for the confirmation view, are registered once for
 * the whole module, and the tests send events in the name of either, of a frame or of another
 * window. The expected results are the answers, the errors and the log entries, which show who is
 * admitted and how failures travel back.
 */
import type { WebContents } from "electron";
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { createTestChannels, TestContents } from "#test/mainProcess/testWindows.ts";
import * as logging from "./logging.ts";
import { type PageHandlers, registerPageChannels, registerViewChannels } from "./pageChannels.ts";
import { pages } from "./pages.ts";

const page = new TestContents(pages.wallet);
const view = new TestContents(pages.confirmation);
const asContents = (contents: TestContents) => contents as unknown as WebContents;
const { ipcMain, invoke, request, eventFrom } = createTestChannels();
const reply = vi.fn();
const reload = vi.fn();

/**
 * Throws at once instead of rejecting, and takes any value, since handlers can fail with something
 * other than an `Error`.
 */
const fail = (failure: unknown) => () => {
  throw failure;
};

/**
 * Only the channels that the tests use have handlers, hence the cast.
 */
const isPageWaiting = registerPageChannels(ipcMain, asContents(page), {
  requests: { "get-quelmont-logs": async () => "late", "get-privacy-logs": fail("no log") },
  invocations: {
    "daemon-getinfo": async () => ({ testnet: true }),
    "init-dex": fail("a plain text"),
    "fetch-external": fail(new DOMException("too late", "TimeoutError")),
    "show-save-dialog": fail(new Error("no dialog")),
  },
  notices: { "app-reload-ui": reload },
} as unknown as PageHandlers);
registerViewChannels(ipcMain, asContents(view), {
  "confirmation-dialog-reply": reply,
  "confirmation-dialog-error": () => {},
  "set-confirmation-dialog-height": () => {},
});

let log: ReturnType<typeof vi.spyOn>;
beforeEach(() => {
  log = vi.spyOn(logging, "log").mockReturnValue();
});
const wallet = eventFrom(page);

it("answers the wallet page, also when a handler takes long", async () => {
  const answer = request(wallet, "get-quelmont-logs");
  // The request is counted before the handler's first `await`, so the page already counts as
  // waiting here.
  expect(isPageWaiting()).toBe(true);
  expect(await answer).toEqual({ answer: "late" });
  expect(isPageWaiting()).toBe(false);
  expect(await invoke(wallet, "daemon-getinfo")).toEqual({ testnet: true });
});

it("returns errors as values, except for the file dialogs, which reject", async () => {
  expect(await request(wallet, "get-privacy-logs")).toEqual({ error: new Error("no log") });
  expect(await invoke(wallet, "init-dex")).toEqual(new Error("a plain text"));
  // The clone stands in for the copy that is made on the way to the page: the text must survive
  // it, with the error's name in front.
  expect(structuredClone(await invoke(wallet, "fetch-external"))).toEqual(new Error("TimeoutError: too late"));
  await expect(invoke(wallet, "show-save-dialog")).rejects.toThrow("no dialog");
});

// The first case has the right sender but not its main frame; the other two fail because of the
// sender.
it.each([
  { who: "a frame within the wallet page", event: eventFrom(page, {}) },
  { who: "the confirmation view", event: eventFrom(view) },
  { who: "another window", event: eventFrom(new TestContents()) },
])("refuses the wallet page's channels for $who", async ({ event }) => {
  expect(await request(event, "get-quelmont-logs")).toEqual({ error: new Error("Refused get-quelmont-logs") });
  expect(await invoke(event, "daemon-getinfo")).toEqual(new Error("Refused daemon-getinfo"));
  // A notice has no answer that could carry the refusal, so only the log shows it.
  await invoke(event, "app-reload-ui");
  expect(reload).not.toHaveBeenCalled();
  expect(log).toHaveBeenCalledWith("error", "Refused app-reload-ui: it did not come from the wallet page");
});

it("refuses another document that is in the wallet page's place", async () => {
  page.mainFrame.url = "about:blank";
  // The page is shared with the tests that follow, so its address must come back even if the
  // expectation fails.
  onTestFinished(() => {
    page.mainFrame.url = pages.wallet;
  });
  expect(await invoke(wallet, "daemon-getinfo")).toEqual(new Error("Refused daemon-getinfo"));
});

it("accepts the answer to a confirmation only from the confirmation view", async () => {
  // The wallet page must not be able to answer the question that it asked itself.
  await invoke(wallet, "confirmation-dialog-reply", true);
  expect(reply).not.toHaveBeenCalled();
  expect(log).toHaveBeenCalledWith("error", "Confirmation reply came from incorrect sender webcontents");
  await invoke(eventFrom(view), "confirmation-dialog-reply", false);
  expect(reply).toHaveBeenCalledWith(false);
});
