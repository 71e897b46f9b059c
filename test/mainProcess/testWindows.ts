/** Test helper: fake windows and channels that record their calls. */
import { EventEmitter } from "node:events";
import type { BrowserWindow, IpcMain, Rectangle, WebContents, WebContentsView } from "electron";

/**
 * The members that the compiler checks against Electron's own types. Methods of the class outside
 * this list, such as `insertCSS`, are not checked.
 */
type Used =
  | "send"
  | "focus"
  | "reload"
  | "isCrashed"
  | "getURL"
  | "isDestroyed"
  | "loadURL"
  | "setWindowOpenHandler"
  | "toggleDevTools";

export class TestContents extends EventEmitter implements Pick<WebContents, Used> {
  readonly mainFrame: { url: string };
  readonly sent: unknown[][] = [];
  /**
   * Counts `reload` and `loadURL` alike, since the latter calls the former.
   */
  loads = 0;
  hasFocus = false;
  hasCrashed = false;
  constructor(url = "https://page.example/") {
    super();
    this.mainFrame = { url };
  }
  openHandler: Parameters<WebContents["setWindowOpenHandler"]>[0] = () => ({ action: "allow" });

  /**
   * Keeps the channel and its arguments together as one entry: `send("a", 1)` adds `["a", 1]`.
   */
  send(...message: unknown[]) {
    this.sent.push(message);
  }
  /** The messages since the last call. */
  takeSent = () => this.sent.splice(0);
  focus() {
    this.hasFocus = true;
  }
  reload() {
    this.loads += 1;
    this.hasCrashed = false;
  }
  /**
   * Ignores the address, so `getURL` goes on returning `mainFrame.url`; a test that needs another
   * address changes it there.
   */
  loadURL = async () => this.reload();
  getURL = () => this.mainFrame.url;
  isCrashed = () => this.hasCrashed;
  isDestroyed = () => false;
  toggleDevTools() {}
  insertCSS = async () => "";
  executeJavaScriptInIsolatedWorld = async () => false;
  executeJavaScript = async () => {};
  sendInputEvent() {}
  _setOwnerWindow() {}
  setAudioMuted() {}
  setWindowOpenHandler(handler: typeof this.openHandler) {
    this.openHandler = handler;
  }
}

export class TestView implements Pick<WebContentsView, "setBounds" | "setBackgroundColor"> {
  readonly contents = new TestContents();
  /**
   * The same object as `contents`, under Electron's type. It must be declared after `contents`,
   * because fields are initialised in order.
   */
  readonly webContents = this.contents as unknown as WebContents;
  bounds?: Rectangle;
  setBounds(bounds: Rectangle) {
    this.bounds = bounds;
  }
  setBackgroundColor() {}
  get asView() {
    return this as unknown as WebContentsView;
  }
}

export class TestWindow extends EventEmitter {
  readonly contents = new TestContents();
  readonly webContents = this.contents;
  readonly views = new Set<unknown>();
  /**
   * The arrow functions read the window's fields when called, so `contentSize` may be declared
   * further down, and a size set later shows in `getBounds`.
   */
  readonly contentView = Object.assign(new EventEmitter(), {
    addChildView: (view: unknown) => this.views.add(view),
    removeChildView: (view: unknown) => this.views.delete(view),
    getBounds: () => ({ x: 0, y: 27, width: this.contentSize[0], height: this.contentSize[1] }),
  });
  size = [1192, 790];
  contentSize = [1192, 790];
  isShown = false;
  getSize = () => this.size;
  getContentSize = () => this.contentSize;
  loadURL = (_url: string) => this.contents.loadURL();
  isVisible = () => this.isShown;
  isMinimized = () => false;
  isActive = true;
  isFocused = () => this.isActive;
  isDestroyed = () => false;
  show() {
    this.isShown = true;
  }
  /**
   * Only announces the closing: `isDestroyed` still returns false afterwards.
   */
  destroy() {
    this.emit("closed");
  }
  focus() {}
  /** The same object with the type that the application's modules expect. */
  get asWindow() {
    return this as unknown as BrowserWindow;
  }
}

type Listener = (...args: unknown[]) => unknown;

/** The main process's end of the channels, with functions that call it like the bridge. */
export const createTestChannels = () => {
  // Both kinds of registration share this map, so a second listener for a channel replaces the
  // first.
  const listeners = new Map<string, Listener>();
  const ipcMain = {
    on: (channel: string, listener: Listener) => listeners.set(channel, listener),
    handle: (channel: string, listener: Listener) => listeners.set(channel, listener),
  } as unknown as IpcMain;
  // Pass another `senderFrame` to imitate a message from a frame other than the main one.
  const eventFrom = (sender: TestContents, senderFrame: object = sender.mainFrame) => ({ sender, senderFrame });

  return {
    ipcMain,
    // Being async, it turns a listener's exception into a rejection; a channel without a listener
    // gives undefined.
    invoke: async (event: object, channel: string, ...args: unknown[]) => listeners.get(channel)?.(event, ...args),
    /** Never resolves if there is no answer, like the bridge. */
    request: (event: object, channel: string, ...args: unknown[]) =>
      new Promise((resolve) => {
        // Assigning `event.returnValue` runs the setter, which resolves the promise. The setter
        // goes on a copy because it can't be redefined, so the same event can serve several
        // requests; `sender` and `senderFrame` remain the same objects.
        listeners.get(channel)?.(Object.defineProperty({ ...event }, "returnValue", { set: resolve }), ...args);
      }),
    eventFrom,
  };
};
