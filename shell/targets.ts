/**
 * Prepares every page and frame of Chromium before its first script runs: injects the shell's own script, sends
 * external requests through the session, and refuses windows that pages open by themselves.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Browser, Target } from "./browser.ts";
import { allContents, type ShellContents } from "./contents.ts";
import { allFrames, type Frame, startingPages } from "./frame.ts";
import type { FrameNotice, PageNotice } from "./messages.ts";
import { exchange, type Outgoing } from "./session.ts";

type Expected = { frame: Frame | undefined; arrived: (target: Target) => void };

/** Windows that the shell has requested from Chromium and that have not opened yet. */
const expected: Expected[] = [];
const contentsOf = new Map<string, ShellContents>();
let guest: string | undefined;

/** Marks the next window that Chromium opens as one of the shell's own. */
export const expectWindow = (frame: Frame | undefined): Promise<Target> =>
  new Promise((arrived) => expected.push({ frame, arrived }));

/** Assigns a page that fills a whole window, and therefore is in no frame of the shell. */
export const assign = (target: Target, contents: ShellContents): void => void contentsOf.set(target.id, contents);

/** Called for shortcut keys, whichever page has the focus. */
let keyListener: (key: Extract<PageNotice, { type: "key" }>, from: ShellContents | Frame) => void = () => {};
export const onKey = (listener: typeof keyListener): void => {
  keyListener = listener;
};

const takePageNotice = (target: Target, notice: PageNotice) => {
  const frame = [...allFrames].find((candidate) => candidate.target === target);
  if (notice.type === "started") startingPages.delete(target);
  if (notice.type === "started" || notice.type === "loaded") {
    const framed = notice.depth === 1 ? [...allContents].find((contents) => contents.owns(notice.url)) : undefined;
    if (framed) contentsOf.set(target.id, framed);
    const contents = framed ?? (notice.depth === 0 && !frame ? contentsOf.get(target.id) : undefined);
    contents?.take(notice, target);
    return;
  }
  const from = contentsOf.get(target.id) ?? frame;
  if (notice.type !== "key") contentsOf.get(target.id)?.take(notice, target);
  else if (from) keyListener(notice, from);
};

type Paused = {
  requestId: string;
  request: { url: string; method: string; headers: Record<string, string>; postDataEntries?: { bytes?: string }[] };
  resourceType: string;
};

/** Answers a page's external request instead of Chromium, which has no network access of its own. */
const answerRequest = async (target: Target, { requestId, request, resourceType }: Paused) => {
  const { url, method, headers, postDataEntries = [] } = request;
  const body = Buffer.concat(postDataEntries.map(({ bytes = "" }) => Buffer.from(bytes, "base64")));
  const kind = resourceType.toLowerCase();
  const outgoing: Outgoing = { url, method, headers, kind, ...(body.length > 0 && { body }) };
  const refuse = (errorReason: "BlockedByClient" | "ConnectionFailed") =>
    target.send("Fetch.failRequest", { requestId, errorReason });
  const incoming = await exchange(outgoing).catch(() => "failed" as const);
  if (!incoming) return refuse("BlockedByClient");
  if (incoming === "failed") return refuse("ConnectionFailed");
  return target.send("Fetch.fulfillRequest", {
    requestId,
    responseCode: incoming.status,
    responsePhrase: incoming.statusText || "OK",
    responseHeaders: incoming.headers.map(([name, value]) => ({ name, value })),
    body: Buffer.from(incoming.body).toString("base64"),
  });
};

/**
 * Replaces `window.open` in a page, and reports the URL to `page/guest.ts`. Chromium would block the page until the
 * window may run, and for ever when that is refused.
 */
const ASK_FOR_WINDOWS = `window.open = (url = "about:blank") => {
  dispatchEvent(new CustomEvent("windowwanted", { detail: new URL(url, document.baseURI).href }));
  return null;
};`;

export const watchTargets = (browser: Browser): void => {
  let asked = { url: "", by: undefined as ShellContents | undefined };

  browser.onTarget(async (target) => {
    if (target.type !== "page" && target.type !== "iframe") return;
    const isOurs = target.type === "iframe" || expected.length > 0 || target.url.startsWith("devtools:");
    if (!isOurs) {
      asked.by?.askToOpen(asked.url);
      await browser.send("Target.closeTarget", { targetId: target.id });
      return;
    }
    if (target.url.startsWith("devtools:")) return;
    if (target.type === "iframe") startingPages.add(target);
    const due = target.type === "page" ? expected.shift() : undefined;
    due?.frame?.attach(target);

    target.on("Runtime.bindingCalled", ({ name, payload }) => {
      if (name === "toShell") takePageNotice(target, JSON.parse(payload) as PageNotice);
      else if (name === "toFrame") due?.frame?.take(JSON.parse(payload) as FrameNotice);
    });
    target.on("Page.windowOpen", ({ url }) => {
      asked = { url, by: contentsOf.get(target.id) };
    });
    target.on("Fetch.requestPaused", (paused) => {
      // the requesting page may have been closed before the answer arrives
      answerRequest(target, paused as Paused).catch(() => {});
    });

    guest ??= readFileSync(join(import.meta.dirname, "guest.js"), "utf8");
    const isFrame = due?.frame !== undefined;
    const equip = () =>
      Promise.all([
        target.send("Inspector.enable"),
        target.send("Runtime.enable"),
        target.send("Page.enable"),
        target.send("Runtime.addBinding", { name: "toShell", executionContextName: "shell" }),
        isFrame && target.send("Runtime.addBinding", { name: "toFrame" }),
        target.send("Page.addScriptToEvaluateOnNewDocument", {
          source: guest as string,
          worldName: "shell",
          runImmediately: true,
        }),
        // the frame document opens the shell's own windows
        !isFrame && target.send("Page.addScriptToEvaluateOnNewDocument", { source: ASK_FOR_WINDOWS }),
        !isFrame && target.send("Fetch.enable", { patterns: [{ urlPattern: "https://*" }] }),
      ]);
    // if the page's process exited meanwhile, its new process has to be prepared again
    await equip().catch(equip);
    // if the document loaded before this listener existed, its "ready" message was lost: repeat it
    const expression = `if (self.shellFrame) { toFrame('{"type":"ready"}'); dispatchEvent(new Event("resize")); }`;
    if (isFrame) target.send("Runtime.evaluate", { expression }).catch(() => {});
    due?.arrived(target);
  });

  browser.onTargetGone((target, reason) => {
    startingPages.delete(target);
    contentsOf.get(target.id)?.lose(target, reason);
    if (reason === "closed") contentsOf.delete(target.id);
    if (reason === "crashed") [...allFrames].find((frame) => frame.target === target)?.revive();
  });
};
