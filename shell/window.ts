/** Windows, and views over a window's page. */
import { EventEmitter } from "node:events";
import type { BrowserWindow, BrowserWindowConstructorOptions, Rectangle, View, WebContentsView } from "electron";
import type { Target } from "./browser.ts";
import { ShellContents } from "./contents.ts";
import { allFrames, Frame, framePrepared } from "./frame.ts";
import { type MenuWindow, ShellMenu } from "./menu.ts";
import type { Area } from "./messages.ts";
import { preventable, shellState } from "./state.ts";
import { assign, expectWindow, onKey } from "./targets.ts";

/**
 * Lets a window's document run once it is prepared. If its process exits before that, the document may run too: the
 * preparation can only finish in the next process.
 */
const prepareDocument = (window: number, frame: Frame, arrival: Promise<Target>): void => {
  // Called once for the arrival and once more if the frame's first "lost" event comes, whichever
  // is first, so the document never waits for a preparation that its dead process cannot finish.
  const prepare = () => framePrepared(window, frame);
  arrival.then(prepare);
  frame.once("lost", prepare);
};

/** The window that Chromium opens when it starts; the first window that shows a page uses it. */
let firstWindow: { frame: Frame; target: Promise<Target> } | undefined;
/**
 * Has to run before Chromium opens its window: `watchTargets` gives an arriving page to the oldest
 * expected entry. The document gets number 0 because no `ShellWindow` exists yet to lend its id.
 */
export const expectFirstWindow = (): Promise<Target> => {
  const frame = new Frame();
  const target = expectWindow(frame);
  firstWindow = { frame, target };
  frame.address = shellState().server.frameUrl(0);
  prepareDocument(0, frame, target);
  // Registered after `prepareDocument` on the same promise, so `framePrepared` is called before
  // the frame loads.
  target.then(() => frame.load());
  return target;
};

/**
 * Kept in order of creation. Code that takes the first element, for a view without an owner or a
 * shortcut without a window, therefore gets the oldest open window.
 */
const allWindows = new Set<ShellWindow>();
let lastClosed = () => {};
export const onLastClosed = (listener: () => void): void => {
  lastClosed = listener;
};

/**
 * Keeps the complete state of a view here and sends all of it to a window's frame after each
 * change, so setters may be called in any order, before or after loading and attaching.
 */
export class ShellView
  implements Pick<WebContentsView, "setBounds" | "getBounds" | "setBackgroundColor" | "setVisible">
{
  readonly webContents: ShellContents;
  #owner: ShellWindow | undefined;
  #url = "";
  #area: Area = { x: 0, y: 0, width: 0, height: 0 };
  #background = "transparent";
  #isVisible = true;

  constructor({ webPreferences = {} }: { webPreferences?: BrowserWindowConstructorOptions["webPreferences"] } = {}) {
    // The contents call this with the URL to show. It is kept because a later attachment or move
    // sends it again.
    this.webContents = new ShellContents(webPreferences, async (url) => {
      this.#url = url;
      this.#draw();
    });
  }

  /** A view loads before it is first attached; until then it is a hidden frame in the oldest window. */
  #draw(): void {
    const id = this.webContents.id;
    const frame = (this.#owner ?? [...allWindows][0])?.frame;
    // Without an open window or a URL nothing is sent. The values stay in the fields and go out
    // with the next draw that has both.
    if (!frame || !this.#url) return;
    frame.tell({ type: "view", id, url: this.#url });
    // A view that is hidden and one that has no owner look the same to the frame document: both
    // are reported as not attached.
    const isAttached = this.#owner !== undefined && this.#isVisible;
    frame.tell({ type: "place", id, area: this.#area, isAttached, background: this.#background });
  }

  attach(owner: ShellWindow | undefined): void {
    this.#owner = owner;
    this.#draw();
  }

  setBounds(area: Rectangle): void {
    // Copied here and in `getBounds`, so a caller that later changes its own rectangle does not
    // move the view unnoticed.
    this.#area = { ...area };
    this.#draw();
  }
  getBounds = (): Rectangle => ({ ...this.#area });
  /**
   * "#80ff0000" becomes "#ff000080", which is the order CSS expects. Names and colours of three or
   * six digits do not match the pattern and pass unchanged.
   */
  setBackgroundColor(color: string): void {
    // in a colour of eight digits, Electron expects the opacity first
    this.#background = color.replace(/^#(..)(......)$/, "#$2$1");
    this.#draw();
  }
  setVisible(isVisible: boolean): void {
    this.#isVisible = isVisible;
    this.#draw();
  }
}

/**
 * These are Chromium's own names for `windowState`, so `#change` can send them as they are.
 */
type State = "normal" | "minimized" | "fullscreen";
type Used =
  | "loadFile"
  | "loadURL"
  | "show"
  | "hide"
  | "focus"
  | "close"
  | "destroy"
  | "isDestroyed"
  | "isVisible"
  | "getSize"
  | "getBounds"
  | "getContentSize"
  | "setSize"
  | "setTitle"
  | "getTitle"
  | "setFullScreen"
  | "isFullScreen"
  | "setMenuBarVisibility"
  | "isMenuBarVisible"
  | "removeMenu"
  | "minimize"
  | "isMinimized"
  | "restore";

/**
 * Creating a window only registers it; Chromium's window opens with the first load. Its content is
 * either the frame document, which holds the application's page and menu, or an external page that
 * takes the whole target.
 */
export class ShellWindow extends EventEmitter implements Pick<BrowserWindow, Used>, MenuWindow {
  readonly id: number;
  readonly webContents: ShellContents;
  readonly #options: BrowserWindowConstructorOptions;
  /**
   * Replaced when this window takes over Chromium's first one, so read it again after `#open` has
   * begun instead of keeping a reference.
   */
  #frame = new Frame();
  #target: Promise<Target> | undefined;
  /**
   * The outer size. Like `#contentSize` it starts with the requested values and afterwards follows
   * what the frame document reports.
   */
  #size: [number, number];
  #isLaidOut = false;
  #contentSize: [number, number];
  #title: string;
  #isVisible: boolean;
  #isMenuBarVisible: boolean;
  #isDestroyed = false;
  #state: State = "normal";
  readonly #views = new Set<ShellView>();

  static getAllWindows = (): ShellWindow[] => [...allWindows];
  /**
   * Focus is not tracked: the oldest visible window counts as the focused one.
   */
  static getFocusedWindow = (): ShellWindow | null => [...allWindows].find((window) => window.isVisible()) ?? null;
  static fromWebContents = (contents: unknown): ShellWindow | null =>
    [...allWindows].find((window) => window.webContents === contents) ?? null;

  constructor(options: BrowserWindowConstructorOptions = {}) {
    super();
    const { width = 800, height = 600, title = shellState().name, show = true } = options;
    this.#options = options;
    this.#size = [width, height];
    this.#contentSize = [width, height];
    this.#title = title;
    this.#isVisible = show;
    this.#isMenuBarVisible = options.autoHideMenuBar !== true;
    this.webContents = new ShellContents(options.webPreferences ?? {}, (url, isOwnFile) =>
      this.#display(url, isOwnFile),
    );
    this.id = this.webContents.id;
    allWindows.add(this);
    // The same event object is passed on. Listeners run synchronously, so a `preventDefault()` by
    // the application is already visible when the title would be set.
    this.webContents.on("page-title-updated", (event: ReturnType<typeof preventable>, pageTitle: string) => {
      this.emit("page-title-updated", event, pageTitle, true);
      if (!event.defaultPrevented) this.setTitle(pageTitle);
    });
    this.webContents.once("did-finish-load", () => this.emit("ready-to-show"));
    this.webContents.on("focus-asked", () => this.focus());
  }

  get frame(): Frame {
    return this.#frame;
  }
  get editing(): ShellContents {
    return this.webContents;
  }

  readonly contentView: Pick<View, "addChildView" | "removeChildView"> = {
    addChildView: (view) => {
      const added = view as unknown as ShellView;
      this.#views.add(added);
      added.attach(this);
    },
    removeChildView: (view) => {
      const removed = view as unknown as ShellView;
      // Only a view that is really in this window loses its owner; removing one that was never
      // added here changes nothing.
      if (this.#views.delete(removed)) removed.attach(undefined);
    },
  };

  /** The application's own files are shown in a frame below the menu; an external page fills the whole window. */
  async #display(url: string, isOwnFile: boolean): Promise<void> {
    // Assigned before anything is awaited, so a second load during the opening shares the same
    // window. `#open` also exchanges `#frame` before its first wait, so the next line already
    // talks to the right frame.
    this.#target ??= this.#open(isOwnFile);
    if (isOwnFile) this.#frame.tell({ type: "page", id: this.webContents.id, url });
    const target = await this.#target;
    if (!isOwnFile) await target.send("Page.navigate", { url });
  }

  /** Queues the window's whole content before it opens, so that the commands are sent with its document. */
  async #open(isOwnFile: boolean): Promise<Target> {
    const arrival = firstWindow ? this.#takeFirst(firstWindow) : this.#openAnother(isOwnFile);
    this.#tellFrame();
    const target = await arrival;
    // Must precede the navigation in `#display`: notices from a page outside any frame find their
    // contents through this assignment.
    if (!isOwnFile) assign(target, this.webContents);
    this.#wire(target);
    const [width, height] = this.#size;
    // The target is passed along because `#target` is still the promise of this very method;
    // waiting for it here would never end.
    await this.#setBounds({ width, height }, target);
    return target;
  }

  #takeFirst({ frame, target }: NonNullable<typeof firstWindow>): Promise<Target> {
    // Cleared at once, so that the next window opens one of its own.
    firstWindow = undefined;
    this.#frame.handOver(frame);
    this.#frame = frame;
    return target;
  }

  async #openAnother(isOwnFile: boolean): Promise<Target> {
    const [width, height] = this.#size;
    const opener = [...allFrames][0]?.target;
    if (!opener) throw new Error("Another window needs one that is open.");
    this.#frame.address = shellState().server.frameUrl(this.id);
    const url = isOwnFile ? this.#frame.address : "about:blank";
    // Registered before the script below runs. A page that arrives while nothing is expected is
    // taken for a popup and closed.
    const arrival = expectWindow(isOwnFile ? this.#frame : undefined);
    prepareDocument(this.id, this.#frame, arrival);
    const features = `popup,noopener,width=${width},height=${height}`;
    const expression = `void open(${JSON.stringify(url)}, "_blank", ${JSON.stringify(features)})`;
    // Runs in a frame document because `window.open` is not replaced there. The simulated user
    // gesture keeps Chromium from blocking the popup.
    await opener.send("Runtime.evaluate", { expression, userGesture: true });
    return arrival;
  }

  #wire(target: Target): void {
    target.on("Page.javascriptDialogOpening", ({ type }) => {
      if (type !== "beforeunload") return;
      // the user closes the window: the application decides whether it may
      const accept = this.#isDestroyed || this.#mayClose();
      target.send("Page.handleJavaScriptDialog", { accept }).catch(() => {});
    });
    // A crash does not end the window, since its frame can be revived; only a closed target does.
    shellState().browser.onTargetGone((gone, reason) => {
      if (gone === target && reason === "closed") this.#forget();
    });
    this.#frame.on("resized", ({ width, height, contentWidth, contentHeight }) => {
      // Compared before the fields are overwritten. The limits are checked even if the outer size
      // is the same, because the first report has to mark the window as laid out.
      const isChanged = width !== this.#size[0] || height !== this.#size[1];
      this.#size = [width, height];
      this.#contentSize = [contentWidth, contentHeight];
      this.#keepLimits();
      if (!isChanged) return;
      this.emit("resize");
      this.emit("resized");
    });
    this.#frame.on("clicked", ({ id }) => ShellMenu.getApplicationMenu()?.click(id, this));
  }

  /** Chromium has no minimum size: a window that was made smaller is enlarged again. */
  #keepLimits(): void {
    const { minWidth = 0, minHeight = 0, resizable, width = 800, height = 600 } = this.#options;
    // A window that is not resizable has its initial size as the lower limit. With minimums of 400
    // and 300, a report of 350 by 500 leads to `setSize(400, 500)` once the window is laid out,
    // and to the full initial size before that.
    const [least, lowest] = resizable === false ? [width, height] : [minWidth, minHeight];
    if (this.#size[0] >= least && this.#size[1] >= lowest) {
      this.#isLaidOut = true;
      return;
    }
    // on a busy machine, a new window can report a smaller size than it was opened with
    if (this.#isLaidOut) this.setSize(Math.max(least, this.#size[0]), Math.max(lowest, this.#size[1]));
    else this.setSize(width, height);
  }

  async #setBounds(bounds: { width?: number; height?: number; windowState?: State }, opened?: Target): Promise<void> {
    const target = opened ?? (await this.#target);
    if (!target) return;
    const { browser } = shellState();
    // Chromium addresses windows by an id of its own, which has to be looked up from the page's
    // target.
    const { windowId } = await browser.send("Browser.getWindowForTarget", { targetId: target.id });
    await browser.send("Browser.setWindowBounds", { windowId, bounds });
  }

  /** Sends the complete content of the window's frame document. */
  #tellFrame(): void {
    const entries = ShellMenu.getApplicationMenu()?.entries() ?? [];
    this.#frame.tell({ type: "title", title: this.#title });
    this.#frame.tell({ type: "menu", entries, isVisible: this.#isMenuBarVisible });
    this.#frame.tell({ type: "reveal", isVisible: this.#isVisible });
  }
  drawMenu = (): void => this.#tellFrame();

  loadFile: BrowserWindow["loadFile"] = (path, options) => this.webContents.loadFile(path, options);
  loadURL: BrowserWindow["loadURL"] = (url) => this.webContents.loadURL(url);

  show(): void {
    this.#isVisible = true;
    this.#tellFrame();
    this.emit("show");
  }
  hide(): void {
    this.#isVisible = false;
    this.#tellFrame();
    this.emit("hide");
  }
  isVisible = (): boolean => this.#isVisible && !this.#isDestroyed;

  focus(): void {
    this.#frame.tell({ type: "focus", id: this.webContents.id });
    this.#target?.then((target) => target.send("Page.bringToFront")).catch(() => {});
  }

  /**
   * Listeners must decide synchronously: a `preventDefault()` after an `await` comes too late.
   */
  #mayClose(): boolean {
    const event = preventable();
    this.emit("close", event);
    return !event.defaultPrevented;
  }
  close(): void {
    if (!this.#isDestroyed && this.#mayClose()) this.destroy();
  }
  /**
   * Skips the "close" event, and does not wait for Chromium: the window is forgotten immediately,
   * and the later notice that its target is gone finds nothing left to do.
   */
  destroy(): void {
    if (this.#isDestroyed) return;
    this.#target
      ?.then((target) => shellState().browser.send("Target.closeTarget", { targetId: target.id }))
      .catch(() => {});
    this.#forget();
  }
  /**
   * Reached from `destroy()` and from Chromium's notice; the flag lets "closed" be emitted once.
   * The window leaves the set first, so listeners no longer find it, and a window they create in
   * response keeps `lastClosed` from being called.
   */
  #forget(): void {
    if (this.#isDestroyed) return;
    this.#isDestroyed = true;
    allWindows.delete(this);
    this.#frame.detach();
    this.webContents.destroy();
    this.emit("closed");
    if (allWindows.size === 0) lastClosed();
  }
  isDestroyed = (): boolean => this.#isDestroyed;

  getSize = (): number[] => [...this.#size];
  getContentSize = (): number[] => [...this.#contentSize];
  getBounds = (): Rectangle => ({ x: 0, y: 0, width: this.#size[0], height: this.#size[1] });
  /**
   * Does not touch `#size`: `getSize()` returns the new values after the frame has reported them.
   */
  setSize(width: number, height: number): void {
    this.#setBounds({ width, height }).catch(() => {});
  }

  getTitle = (): string => this.#title;
  setTitle(title: string): void {
    this.#title = title;
    this.#frame.tell({ type: "title", title });
  }

  #change(state: State): void {
    this.#state = state;
    this.#setBounds({ windowState: state }).catch(() => {});
  }
  setFullScreen = (isFull: boolean): void => this.#change(isFull ? "fullscreen" : "normal");
  isFullScreen = (): boolean => this.#state === "fullscreen";
  minimize = (): void => this.#change("minimized");
  isMinimized = (): boolean => this.#state === "minimized";
  restore = (): void => this.#change("normal");

  setMenuBarVisibility(isVisible: boolean): void {
    this.#isMenuBarVisible = isVisible;
    this.#tellFrame();
  }
  isMenuBarVisible = (): boolean => this.#isMenuBarVisible;
  removeMenu = (): void => this.setMenuBarVisibility(false);
}

ShellMenu.onApplicationMenu(() => {
  for (const window of allWindows) window.drawMenu();
});

onKey((key, from) => {
  // The key may come from the window's page or from its frame document. A view's contents match
  // neither, which leaves this undefined.
  const window = [...allWindows].find(({ webContents, frame }) => webContents === from || frame === from);
  const event = preventable();
  const { ctrl: control, alt, shift, meta, isRepeat: isAutoRepeat } = key;
  if (from instanceof ShellContents) {
    from.emit("before-input-event", event, {
      type: "keyDown",
      key: key.key,
      code: key.code,
      control,
      alt,
      shift,
      meta,
      isAutoRepeat,
    });
  }
  // keyboard shortcuts in a view belong to the window below it
  const target = window ?? [...allWindows][0];
  // The application sees the key first; preventing the event also keeps the menu's shortcut from
  // running.
  if (!event.defaultPrevented && target) ShellMenu.getApplicationMenu()?.press(key, target);
});
