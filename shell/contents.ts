/** One page: its URL, its preload script, and Chromium's frame or window that shows it. */
import { EventEmitter } from "node:events";
import { resolve } from "node:path";
import { fileURLToPath, pathToFileURL } from "node:url";
import type { LoadFileOptions, WebContents, WebFrameMain, WebPreferences, WindowOpenHandlerResponse } from "electron";
import { type Bridge, startBridge } from "./bridge.ts";
import type { Target } from "./browser.ts";
import { readClipboard, writeClipboard } from "./clipboard.ts";
import { allFrames, startingPages } from "./frame.ts";
import { takeInvocation, takeNotice, takeRequest } from "./ipc.ts";
import type { PageNotice } from "./messages.ts";
import { openExternal } from "./open.ts";
import { preventable, shellState } from "./state.ts";

/** Shows a URL in this page's frame or window. */
export type Show = (url: string, isOwnFile: boolean) => Promise<void>;

type OpenHandler = Parameters<WebContents["setWindowOpenHandler"]>[0];

type Used =
  | "id"
  | "send"
  | "loadFile"
  | "loadURL"
  | "reload"
  | "getURL"
  | "getTitle"
  | "focus"
  | "isDestroyed"
  | "isCrashed"
  | "isLoading"
  | "openDevTools"
  | "closeDevTools"
  | "isDevToolsOpened"
  | "toggleDevTools"
  | "setWindowOpenHandler"
  | "executeJavaScriptInIsolatedWorld"
  | "cut"
  | "copy"
  | "paste"
  | "selectAll"
  | "undo"
  | "redo";

/** The first timeout for the start of a requested document; it doubles after each failure, for slow machines. */
const START_MS = 5000;

export const allContents = new Set<ShellContents>();
let last = 0;

export class ShellContents extends EventEmitter implements Pick<WebContents, Used> {
  readonly id = ++last;
  readonly mainFrame: Pick<WebFrameMain, "url" | "parent" | "top">;
  readonly #preferences: WebPreferences;
  readonly #show: Show;
  #target: Target | undefined;
  #address: ReturnType<ReturnType<typeof shellState>["server"]["open"]> | undefined;
  #bridge: Bridge | undefined;
  #isFresh = false;
  #patience = START_MS;
  #untilStart: NodeJS.Timeout | undefined;
  #url = "";
  #title = "";
  #state: "empty" | "loading" | "loaded" | "crashed" | "destroyed" = "empty";
  #devTools: string | undefined;
  #openHandler: OpenHandler = () => ({ action: "deny" });

  constructor(preferences: WebPreferences, show: Show) {
    super();
    this.#preferences = preferences;
    this.#show = show;
    const contents = this;
    this.mainFrame = {
      get url() {
        return contents.#url;
      },
      parent: null,
      top: null,
    };
    allContents.add(this);
    // started early, so that the preload script is ready when the page requests it
    if (preferences.preload) this.#prepareBridge();
  }

  #prepareBridge() {
    const from = { sender: this, senderFrame: this.mainFrame, processId: process.pid, frameId: this.id };
    this.#isFresh = true;
    this.#bridge = startBridge(this.#preferences.preload as string, {
      send: (channel, args) => takeNotice(from, channel, args),
      sendSync: (channel, args) => takeRequest(from, channel, args),
      invoke: (channel, args) => takeInvocation(from, channel, args),
      service: async (name, [text]) => {
        if (name === "readClipboard") return readClipboard();
        if (name === "writeClipboard") return writeClipboard(String(text));
        return openExternal(String(text));
      },
      failed: (error) => {
        console.error(`Unable to load preload script: ${this.#preferences.preload}`, error);
        this.emit("preload-error", {}, this.#preferences.preload, error);
      },
    });
  }

  /**
   * Chromium reports nothing when a page's process exits before the page has started, as happens on an overloaded
   * machine, and leaves the frame empty: after a timeout the page is requested again.
   */
  #watchStart(): void {
    clearTimeout(this.#untilStart);
    this.#untilStart = setTimeout(() => {
      if (startingPages.size > 0) return this.#watchStart();
      this.#patience *= 2;
      this.#loadAgain();
    }, this.#patience).unref();
  }

  /** Loads a page again whose process has exited. */
  #loadAgain(): void {
    for (const frame of allFrames) frame.tell({ type: "again", id: this.id });
  }

  /** The preload script for the document that is loading: each document has its own. */
  #bridgeForLoad(): Bridge | undefined {
    this.#watchStart();
    if (!this.#preferences.preload) return undefined;
    if (!this.#isFresh) this.#prepareBridge();
    this.#isFresh = false;
    return this.#bridge;
  }

  loadFile(path: string, { search = "", hash = "" }: LoadFileOptions = {}): Promise<void> {
    const url = pathToFileURL(resolve(shellState().folder, path));
    url.search = search;
    url.hash = hash;
    return this.loadURL(url.href);
  }

  async loadURL(url: string): Promise<void> {
    this.#state = "loading";
    const loaded = new Promise<void>((keep, fail) => {
      this.once("did-finish-load", keep);
      this.once("destroyed", () => fail(new Error(`ERR_ABORTED (-3) loading '${url}'`)));
      this.once("did-fail-load", (_event, code, text) => fail(new Error(`${text} (${code}) loading '${url}'`)));
    });
    // the failure is also reported as an event, for callers that ignore this promise
    loaded.catch(() => {});
    this.#address?.close();
    this.#address = undefined;
    if (url.startsWith("file:")) {
      const { search, hash } = new URL(url);
      const file = fileURLToPath(url);
      this.#address = shellState().server.open(this.id, { file, startBridge: () => this.#bridgeForLoad() });
      await this.#show(this.#address.url + search + hash, true);
      // its process may exit even before it has requested the file
      if (!this.#untilStart && !this.isDestroyed()) this.#watchStart();
    } else await this.#show(url, false);
    return loaded;
  }

  reload(): void {
    this.#state = "loading";
    if (this.#target) this.#target.send("Runtime.evaluate", { expression: "location.reload()" }).catch(() => {});
    else this.#loadAgain();
  }

  /** Whether one of Chromium's pages is this one, judged by its URL. */
  owns(url: string): boolean {
    return this.#address?.fileAt(url) !== undefined;
  }

  take(notice: PageNotice, target: Target): void {
    if (notice.type === "started") {
      clearTimeout(this.#untilStart);
      this.#target = target;
      this.#url = this.#address?.fileAt(notice.url) ?? notice.url;
      this.#state = "loading";
      const about = { url: this.#url, isSameDocument: false, isMainFrame: true, frame: this.mainFrame };
      this.emit("did-start-navigation", preventable(about), this.#url, false, true, process.pid, this.id);
      this.emit("did-navigate", {}, this.#url, 200, "OK");
    } else if (notice.type === "loaded") {
      this.#state = "loaded";
      this.#title = notice.title;
      if (notice.title) this.emit("page-title-updated", preventable(), notice.title, true);
      this.emit("dom-ready", {});
      this.emit("did-finish-load", {});
    } else if (notice.type === "windowWanted") {
      this.askToOpen(notice.url);
    } else if (notice.type === "contextMenu") {
      const { x, y, isEditable, selection: selectionText } = notice;
      this.emit("context-menu", preventable(), { x, y, isEditable, selectionText, pageURL: this.#url });
    }
  }

  /** Called when Chromium's process for this page has exited. */
  lose(target: Target, reason: "closed" | "crashed"): void {
    if (target !== this.#target) return;
    this.#target = undefined;
    if (reason === "closed") return;
    this.#state = "crashed";
    this.#bridge?.end();
    this.emit("render-process-gone", {}, { reason: "crashed", exitCode: 1 });
  }

  fail(text: string): void {
    this.emit("did-fail-load", {}, -2, text, this.#url, true);
  }

  send(channel: string, ...args: unknown[]): void {
    if (this.#state !== "destroyed") this.#bridge?.send(channel, args);
  }

  /** The application's handler for windows that the page wants to open; only refusing them is supported. */
  askToOpen(url: string): WindowOpenHandlerResponse {
    return this.#openHandler({
      url,
      frameName: "",
      features: "",
      disposition: "new-window",
      referrer: { url: "", policy: "default" },
    });
  }

  setWindowOpenHandler(handler: OpenHandler): void {
    this.#openHandler = handler;
  }

  /** Runs a standard editing command on the focused element of the page. */
  #edit(command: string, text = ""): void {
    const expression = `document.execCommand("${command}", false, ${JSON.stringify(text)})`;
    this.#target?.send("Runtime.evaluate", { expression, userGesture: true }).catch(() => {});
  }
  cut = () => this.#edit("cut");
  copy = () => this.#edit("copy");
  selectAll = () => this.#edit("selectAll");
  undo = () => this.#edit("undo");
  redo = () => this.#edit("redo");
  /** The shell reads the clipboard, because a page may not do that by itself. */
  paste = (): void => {
    readClipboard()
      .then((text) => this.#edit("insertText", text))
      .catch((error: Error) => console.error(error.message));
  };

  /** Neither of these has an effect here. The application uses them against windows that only Electron's pages can open. */
  executeJavaScriptInIsolatedWorld = async (): Promise<void> => {};
  _setOwnerWindow(): void {}

  focus(): void {
    this.emit("focus-asked");
  }

  openDevTools(): void {
    if (!this.#target || this.#devTools) return;
    const { browser } = shellState();
    browser
      .send("Target.openDevTools", { targetId: this.#target.id })
      .then(({ targetId }) => {
        this.#devTools = targetId;
      })
      .catch((error: Error) => console.error(error.message));
  }
  closeDevTools(): void {
    const targetId = this.#devTools;
    this.#devTools = undefined;
    if (targetId)
      shellState()
        .browser.send("Target.closeTarget", { targetId })
        .catch(() => {});
  }
  isDevToolsOpened = () => this.#devTools !== undefined;
  toggleDevTools(): void {
    if (this.#devTools) this.closeDevTools();
    else this.openDevTools();
  }

  getURL = () => this.#url;
  getTitle = () => this.#title;
  isLoading = () => this.#state === "loading";
  isCrashed = () => this.#state === "crashed";
  isDestroyed = () => this.#state === "destroyed";

  destroy(): void {
    if (this.#state === "destroyed") return;
    this.#state = "destroyed";
    clearTimeout(this.#untilStart);
    allContents.delete(this);
    this.#address?.close();
    this.#bridge?.end();
    this.emit("destroyed");
  }
}
