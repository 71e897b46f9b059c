/**
 * Keeps the wallet page from covering a question. The lists of its fields and its pickers are windows of their own, which
 * lie above every view, while clicks beside them would still reach the question.
 */
import { setTimeout as pause } from "node:timers/promises";
import type { BrowserWindow, InputEvent, WebContents, WebContentsView } from "electron";
import { whenDisplayed } from "#app/helpers/whenDisplayed.ts";
import { logError } from "./logging.ts";

/**
 * The list of a text field (`datalist`) opens without any click, but only for a page that has a window. Electron has no
 * public function for that.
 */
type Owned = { _setOwnerWindow?: (owner: BrowserWindow | null) => void };

/** Any number except those of the page's own scripts (0) and of the bridge (999). */
const SEPARATE_WORLD = 1000;

/**
 * Runs in the page, out of reach of its scripts. All other pickers need a recent click or key press: the attempt to open a
 * window, which is refused, uses that up. Returns whether the page could still open one.
 */
const USE_UP_CLICK = 'open(""); navigator.userActivation.isActive';

/** The page handles an input event within this time, or this module's script waits, too. */
const PAUSE_MS = 100;

/**
 * The window stays empty for so long before a question. A page could draw one itself, and ask another while the user accepts
 * that: so everybody sees that a new one appears.
 */
const EMPTY_MS = 600;

export type PageBlocker = {
  /** Resolves when the page can neither show anything above the window's views nor get any input. */
  block: () => Promise<void>;
  unblock: () => void;
  /** Gets the input while the page is blocked. */
  cover: WebContents;
};

const endActivation = async (page: WebContents) => {
  while (await page.executeJavaScriptInIsolatedWorld(SEPARATE_WORLD, [{ code: USE_UP_CLICK }])) await pause(PAUSE_MS);
};

/** More lists than a page can open: each needs a click or key press of its own. */
const MOST_LISTS = 1000;

/**
 * Closes the lists of text fields. They stay open when the page loses the focus while no element has it. Each list takes one
 * key, and each frame of the page can have a list. The first key that none takes is kept from the page. Electron can crash when a
 * closing window gets a key.
 */
export const closeFieldLists = (page: WebContents): void => {
  let isTaken = true;
  // called before `sendInputEvent` returns
  const refuse = (event: { preventDefault: () => void }) => {
    event.preventDefault();
    isTaken = false;
  };
  page.on("before-input-event", refuse);
  for (let keys = 0; isTaken && keys < MOST_LISTS; keys += 1)
    page.sendInputEvent({ type: "keyDown", keyCode: "Escape" });
  page.off("before-input-event", refuse);
};

/** Closes the page's lists, and keeps it from opening others until the user clicks there again. */
export const closeLists = async (page: WebContents): Promise<void> => {
  await endActivation(page);
  // closes what is open, but, unlike a click or the focus, allows the page nothing
  page.sendInputEvent({ type: "mouseWheel", x: 0, y: 0, deltaX: 0, deltaY: 0 });
  // answered after that
  await page.executeJavaScriptInIsolatedWorld(SEPARATE_WORLD, [{ code: "0" }]);
};

/** They would lie over other windows, also over their questions, until the next click. */
export const closeListsOnBlur = (window: BrowserWindow): void => {
  window.on("blur", () => {
    if (window.isDestroyed()) return;
    closeLists(window.webContents).catch((error) => logError("A page may cover other windows", error));
  });
};

/**
 * Hides the page from screen readers, too: it could read another question to them. No style of the page outweighs a user's style.
 * Electron can't remove such a style, only outweigh it with the next one.
 */
const setContent = (page: WebContents, visibility: "hidden" | "visible") =>
  page.insertCSS(
    `:root {
      visibility: ${visibility} !important;
      content-visibility: ${visibility} !important;
      /* a table would show its content all the same */
      display: block !important;
      transition: none !important;
    }`,
    { cssOrigin: "user" },
  );

/** Opaque, since text of the page beside a question would pass for a part of it. */
const COVER_COLOUR = "#091440";

/** Runs in the cover, and resolves once that is on the screen: a page can keep the display busy. */
const APPEAR = `new Promise(${whenDisplayed})`;

/** @param cover  an empty view, which hides the page and takes the pointer from it */
export const createPageBlocker = (window: BrowserWindow, cover: WebContentsView): PageBlocker => {
  const page: WebContents & Owned = window.webContents;
  let isBlocked = false;

  const fillWindow = () => cover.setBounds({ ...window.contentView.getBounds(), x: 0, y: 0 });
  // not the window's `resize`: when the window is maximised, its content grows only after that
  window.contentView.on("bounds-changed", fillWindow);
  page.on("before-input-event", (event) => {
    if (isBlocked) event.preventDefault();
  });
  const closePickers = async () => {
    await endActivation(page);
    if (isBlocked) closeFieldLists(page);
    // it would take the keys that the user types in another program
    if (!isBlocked || !window.isFocused()) return;
    // those that are open close when the page loses the focus, for which it must have it first
    page.focus();
    cover.webContents.focus();
  };
  let isPressed = false;
  const onMouse = (_event: unknown, { type, modifiers = [] }: InputEvent) => {
    if (!type.startsWith("mouse")) return;
    // the button that is released counts as held in its own event
    isPressed = modifiers.filter((name) => /buttondown$/i.test(name)).length > (type === "mouseUp" ? 1 : 0);
  };
  page.on("input-event", onMouse);
  cover.webContents.on("input-event", onMouse);
  let isTouched = false;
  page.on("input-event", (_event, { type }) => {
    if (type === "touchStart") isTouched = true;
    if (type !== "touchEnd" && type !== "touchCancel") return;
    isTouched = false;
    // the second of two fingers can leave the page after the question has appeared
    if (isBlocked) closePickers().catch((error) => logError("A list may cover the question", error));
  });

  const showContent = async () => {
    await setContent(page, "visible").catch((error) => logError("The page may stay hidden", error));
  };

  return {
    cover: cover.webContents,
    block: async () => {
      if (!page._setOwnerWindow) throw new Error("This Electron can't keep the lists of text fields closed");
      isBlocked = true;
      page._setOwnerWindow(null);
      // it could speak like a screen reader
      page.setAudioMuted(true);
      window.contentView.addChildView(cover);
      fillWindow();
      cover.setBackgroundColor(COVER_COLOUR);
      // without a document, the view would stay transparent
      if (!cover.webContents.getURL()) await cover.webContents.loadURL("about:blank");
      // A finger that leaves the page counts as a click, and so does the tap that follows. A user who works in another program
      // would not see the empty window.
      while (isBlocked && (isTouched || isPressed || !window.isFocused())) await pause(PAUSE_MS);
      if (!isBlocked) return;
      // While a mouse button is held, the pointer keeps the picture that the page gave it, which could hide an amount. It gets
      // another one when a view appears below it.
      window.contentView.removeChildView(cover);
      window.contentView.addChildView(cover);
      await setContent(page, "hidden");
      if (!isBlocked) return showContent();
      await closePickers();
      await cover.webContents.executeJavaScript(APPEAR);
      await pause(EMPTY_MS);
      await closePickers();
    },
    unblock: () => {
      isBlocked = false;
      page.setAudioMuted(false);
      void showContent();
      window.contentView.removeChildView(cover);
      page._setOwnerWindow?.(window);
    },
  };
};
