/** Keeps clicks, taps and key presses that were meant for the wallet page from answering a dialog or a question. */
import type { BrowserWindow, InputEvent, WebContents } from "electron";

type Page = Pick<WebContents, "on" | "off">;

type Click = "mouseDown" | "touchStart";

export const isClick = (type: InputEvent["type"]): type is Click => type === "mouseDown" || type === "touchStart";
export const isKey = (type: InputEvent["type"]) => type === "keyDown" || type === "rawKeyDown";

/**
 * Whether the user has clicked or pressed a key for the page. Of Alt+Tab, with which he only passes its window, the page gets the first
 * key.
 */
const isUse = ({ type, modifiers = [] }: InputEvent): boolean =>
  isClick(type) || (isKey(type) && !modifiers.some((name) => /^(shift|control|alt|meta)$/.test(name)));

/**
 * Returns a function that tells whether the user has done so in the given time, and since he came to the window. Each click or key
 * press counts once.
 */
export const watchUse = (window: Pick<BrowserWindow, "on"> & { webContents: Page }) => {
  let usedAt = Number.NEGATIVE_INFINITY;
  window.webContents.on("input-event", (_event, input) => {
    if (isUse(input)) usedAt = performance.now();
  });
  window.on("blur", () => {
    usedAt = Number.NEGATIVE_INFINITY;
  });
  return (withinMs = Number.POSITIVE_INFINITY): boolean => {
    const wasUsed = performance.now() - usedAt < withinMs;
    usedAt = Number.NEGATIVE_INFINITY;
    return wasUsed;
  };
};

/**
 * Time is counted in steps, so that only the time counts in which this process ran: while the page keeps it busy, clicks wait,
 * and would seem to come later.
 */
const STEP_MS = 100;

/** More than between the clicks of a double click, or two letters. */
const REST_STEPS = 5;

/**
 * Resolves when the user has the window in front and no longer clicks or types there. A dialog takes clicks and keys at once:
 * the second half of a double click on the page would answer it, and what is typed in another program could choose a file.
 */
export const inputEnded = (
  window: Pick<BrowserWindow, "isDestroyed" | "isFocused"> & { webContents: Page },
  /** Those that lie over the window's own page. */
  ...views: Page[]
): Promise<void> =>
  new Promise((resolve) => {
    const pages = [window.webContents, ...views];
    let steps = 0;
    const onInput = (_event: unknown, { type }: InputEvent) => {
      if (isClick(type) || isKey(type)) steps = 0;
    };
    for (const page of pages) page.on("input-event", onInput);
    const clock = setInterval(() => {
      if (window.isDestroyed()) return clearInterval(clock);
      steps = window.isFocused() ? steps + 1 : 0;
      if (steps < REST_STEPS) return;
      clearInterval(clock);
      for (const page of pages) page.off("input-event", onInput);
      resolve();
    }, STEP_MS);
  });

/** Shows a dialog. Returns its answer, and the number of steps for which it was open. */
export const timeDialog = async <Answer>(show: () => Promise<Answer>): Promise<[Answer, number]> => {
  let steps = 0;
  const clock = setInterval(() => {
    steps += 1;
  }, STEP_MS);
  try {
    return [await show(), steps];
  } finally {
    clearInterval(clock);
  }
};

/** Nobody reads a dialog and answers it within this time: such an answer was meant for the page. */
const READING_STEPS = 8;

/** Shows a dialog until it has an answer that was meant for it. Cancelling counts at once. */
export const answerWhenRead = async <Answer>(
  show: () => Promise<Answer>,
  isCancelled: (answer: Answer) => boolean,
): Promise<Answer> => {
  const [answer, steps] = await timeDialog(show);
  return isCancelled(answer) || steps >= READING_STEPS ? answer : answerWhenRead(show, isCancelled);
};

/**
 * Fewer clicks than these are usual before a question. Taps count sooner: a finger, unlike the pointer, doesn't show where
 * it will tap next.
 */
const MANY = { mouseDown: 5, touchStart: 3 };
const RECENTLY_MS = 10_000;

/**
 * Returns a function that tells whether the user has just clicked many times, and may go on without looking. Clicks in another
 * window are not seen: who has just returned from there counts, too. Who also types, as in a payment's form, does look.
 */
export const watchClicks = (window: Pick<BrowserWindow, "on">, ...pages: Page[]): (() => boolean) => {
  const none = { mouseDown: [], touchStart: [] };
  /** The times of the latest clicks since the last key press, the newest first. */
  let clicks: Record<Click, number[]> = none;
  let returnedAt = Number.NEGATIVE_INFINITY;
  const onInput = (_event: unknown, { type }: InputEvent) => {
    if (isKey(type)) {
      clicks = none;
      returnedAt = Number.NEGATIVE_INFINITY;
    }
    if (isClick(type)) clicks = { ...clicks, [type]: [performance.now(), ...clicks[type]].slice(0, MANY[type]) };
  };
  for (const page of pages) page.on("input-event", onInput);
  window.on("focus", () => {
    returnedAt = performance.now();
  });
  const isRecent = (time: number) => time > performance.now() - RECENTLY_MS;
  const areMany = (type: Click) => isRecent(clicks[type][MANY[type] - 1]);
  return () => areMany("mouseDown") || areMany("touchStart") || isRecent(returnedAt);
};
