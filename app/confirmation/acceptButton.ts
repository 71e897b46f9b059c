/**
 * Decides when Accept counts. A page could ask in the very moment in which its user clicks where the button will be, or types
 * into a form. So the question must first have been on the screen for a while, in focus and without a key press or an early
 * click, and the button keeps away from a pointer that rests.
 */
import { READING_MS } from "#app/constants/channels.ts";

const dialog = document.getElementById("dialog") as HTMLElement;
const row = document.getElementById("buttons") as HTMLElement;
const button = document.getElementById("accept") as HTMLButtonElement;

/**
 * After this time, the user has noticed the question, although it replaced one that they were reading or answering, or a
 * page on which they clicked again and again.
 */
const READING_AGAIN_MS = 3000;

/** Who brings the pointer from elsewhere has seen the button for this long before clicking. */
const ENTERING_MS = 200;

let readingMs = READING_MS;
let untilRead: ReturnType<typeof setTimeout> | undefined;
let isOpen = false;
let answeredAt = Number.NEGATIVE_INFINITY;
let isPressed = false;
/** A page can keep the display busy: its user would still see what was there before, such as another question. */
let isOnScreen = false;
/** Clicks and keys can arrive late: they count only if they were made after this time. */
let allowedAt = 0;

/** A disabled button would lose the focus. */
const allow = (isAllowed: boolean) => {
  clearTimeout(untilRead);
  if (isAllowed) allowedAt = performance.now();
  button.ariaDisabled = String(!isAllowed);
};

const allowLater = () => {
  allow(false);
  if (isOpen && isOnScreen && !isPressed) untilRead = setTimeout(allow, readingMs, true);
};

/** Called for each new question, before it is drawn. */
export const startReading = (followsManyClicks: boolean): void => {
  // the second click of somebody who believes that the first one was lost
  const hasJustAnswered = performance.now() - answeredAt < READING_AGAIN_MS;
  readingMs = isOpen || hasJustAnswered || followsManyClicks ? READING_AGAIN_MS : READING_MS;
  isOpen = true;
  isOnScreen = false;
  row.className = "";
  allowLater();
};

/** Called when the question was answered. */
export const endReading = (): void => {
  isOpen = false;
  answeredAt = performance.now();
  allow(false);
};

/** Called when the display shows the question. */
export const startCounting = (): void => {
  isOnScreen = true;
  allowLater();
};

/** Returns whether a press of the button came too early to count. If so, the time starts again. */
export const refuseEarly = ({ timeStamp }: Event): boolean => {
  const isEarly = button.ariaDisabled === "true" || timeStamp < allowedAt;
  if (isEarly) allowLater();
  return isEarly;
};

allow(false);

addEventListener("blur", () => allow(false));
addEventListener("focus", allowLater);

// a file dialog may have covered the question until now, and the user has clicked twice on that
document.documentElement.addEventListener("pointerenter", ({ pointerType }) => {
  if (pointerType !== "mouse" || button.ariaDisabled === "true") return;
  allow(false);
  untilRead = setTimeout(allow, ENTERING_MS, true);
});

addEventListener("keydown", ({ key, target }) => {
  // letters are meant for a form: the next Enter or space, too
  if (key.length === 1 && key !== " ") dialog.focus();
  const isPress = target === button && (key === "Enter" || key === " ");
  if (!isPress) allowLater();
});

/** A press that began too early doesn't count when it ends. */
const onPress = (isDown: boolean) => (event: Event) => {
  isPressed = isDown;
  refuseEarly(event);
};
addEventListener("pointerdown", onPress(true));
addEventListener("pointerup", onPress(false));
// a finger that scrolls the question
addEventListener("pointercancel", onPress(false));

/** A pointer that rests here may slip onto the button with its next click. */
const SLIP_PX = 16;

const isAtButton = ({ clientX, clientY }: MouseEvent) => {
  const { left, right, top, bottom } = button.getBoundingClientRect();
  const isBetween = (at: number, from: number, to: number) => at > from - SLIP_PX && at < to + SLIP_PX;
  return isBetween(clientX, left, right) && isBetween(clientY, top, bottom);
};

let pointer = { place: "", isAtButton: false };

/**
 * A page could have its user click again and again where Accept will be. If the button came to the pointer, and not the
 * pointer to the button, the buttons move to the other side. Chromium reports a pointer that rests, too, when something
 * moves below it.
 */
addEventListener("pointermove", (event) => {
  const place = `${event.screenX} ${event.screenY}`;
  const isResting = !isOnScreen || (place === pointer.place && !pointer.isAtButton);
  if (isResting && isAtButton(event)) row.classList.toggle("away");
  pointer = { place, isAtButton: isAtButton(event) };
});
