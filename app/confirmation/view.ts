/** The confirmation view's page: shows the confirmation and sends the user's answer, once. */
import "./view.css";
import { type ConfirmationContent, READING_MS } from "#app/constants/channels.ts";
import { errorReport } from "#app/helpers/errors.ts";
import { onUncaughtError } from "#app/helpers/uncaughtErrors.ts";
import { isDark, values } from "#app/style/themes/values.ts";
import type { ConfirmationBridge } from "./bridge.ts";

declare const confirmation: ConfirmationBridge;

onUncaughtError((what, error) => confirmation.logError(`${what}: ${errorReport(error, true)}`));

const byId = (id: string) => document.getElementById(id) as HTMLElement;
const dialog = byId("dialog");
const title = byId("title");
const content = byId("content");
const row = byId("buttons");
const buttons = { accept: byId("accept") as HTMLButtonElement, reject: byId("reject") as HTMLButtonElement };

/** The theme's colours as CSS variables, like in the wallet page. */
const applyTheme = (stored: string) => {
  const theme = isDark(stored) ? "dark" : "light";
  document.body.className = `theme-${theme}`;
  const column = theme === "dark" ? 1 : 0;
  for (const [key, pair] of Object.entries(values)) document.body.style.setProperty(`--${key}`, pair[column]);
};

/**
 * After this time, the user has noticed the question, although it replaced one that they were reading or answering, or a
 * page on which they clicked again and again.
 */
const READING_AGAIN_MS = 3000;

/** Chromium reports an element with the attribute `elementtiming` when its text has first appeared on the screen. */
type PaintedElement = PerformanceEntry & { element: Element | null };

/**
 * A page could ask in the very moment in which its user clicks where the button will be, or types into a form: Accept
 * counts only after the question was on the screen for `readingMs`, in focus and without a key press or an early click.
 */
let readingMs = READING_MS;
let untilRead: ReturnType<typeof setTimeout> | undefined;
/** The id of the question that the user has not answered. */
let openId: string | undefined;
let answeredAt = Number.NEGATIVE_INFINITY;
let isPressed = false;
/** A page can keep the display busy: its user would still see what was there before, such as another question. */
let isOnScreen = false;

/** Who brings the pointer from elsewhere has seen the button for this long before clicking. */
const ENTERING_MS = 200;

/** Clicks and keys can arrive late: they count only if they were made after this time. */
let allowedAt = 0;

/** A disabled button would lose the focus. */
const allowAccept = (isAllowed: boolean) => {
  clearTimeout(untilRead);
  if (isAllowed) allowedAt = performance.now();
  buttons.accept.ariaDisabled = String(!isAllowed);
};

const allowAcceptLater = () => {
  allowAccept(false);
  if (openId && isOnScreen && !isPressed) untilRead = setTimeout(allowAccept, readingMs, true);
};

new PerformanceObserver((painted) => {
  // an earlier question's elements are no longer in the document
  const isCurrent = (painted.getEntries() as PaintedElement[]).some(({ element }) => element);
  if (isOnScreen || !isCurrent) return;
  isOnScreen = true;
  allowAcceptLater();
}).observe({ type: "element" });

const isEarly = ({ timeStamp }: Event) => buttons.accept.ariaDisabled === "true" || timeStamp < allowedAt;

const answer = (isAccepted: boolean, event: Event) => {
  if (!openId) return;
  if (isAccepted && isEarly(event)) return allowAcceptLater();
  confirmation.reply(openId, isAccepted);
  openId = undefined;
  answeredAt = performance.now();
  allowAccept(false);
  title.replaceChildren();
  content.replaceChildren();
};

addEventListener("blur", () => allowAccept(false));
// a file dialog may have covered the question until now, and the user has clicked twice on that
document.documentElement.addEventListener("pointerenter", ({ pointerType }) => {
  if (pointerType !== "mouse" || buttons.accept.ariaDisabled === "true") return;
  allowAccept(false);
  untilRead = setTimeout(allowAccept, ENTERING_MS, true);
});
addEventListener("focus", allowAcceptLater);
addEventListener("keydown", (event) => {
  const { key, target } = event;
  if (key === "Escape") return answer(false, event);
  // letters are meant for a form: the next Enter or space, too
  if (key.length === 1 && key !== " ") dialog.focus();
  const isPress = target === buttons.accept && (key === "Enter" || key === " ");
  if (!isPress) allowAcceptLater();
});

/** A pointer that rests here may slip onto the button with its next click. */
const SLIP_PX = 16;

const isAtAccept = ({ clientX, clientY }: MouseEvent) => {
  const { left, right, top, bottom } = buttons.accept.getBoundingClientRect();
  const isBetween = (at: number, from: number, to: number) => at > from - SLIP_PX && at < to + SLIP_PX;
  return isBetween(clientX, left, right) && isBetween(clientY, top, bottom);
};

let pointer = { place: "", isAtAccept: false };

/**
 * A page could have its user click again and again where Accept will be. If the button came to the pointer, and not the
 * pointer to the button, the buttons move to the other side. Chromium reports a pointer that rests, too, when something
 * moves below it.
 */
addEventListener("pointermove", (event) => {
  const place = `${event.screenX} ${event.screenY}`;
  const isResting = !isOnScreen || (place === pointer.place && !pointer.isAtAccept);
  if (isResting && isAtAccept(event)) row.classList.toggle("away");
  pointer = { place, isAtAccept: isAtAccept(event) };
});

/** A press that began too early doesn't count when it ends. */
const onPress = (isDown: boolean) => (event: Event) => {
  isPressed = isDown;
  if (isEarly(event)) allowAcceptLater();
};
addEventListener("pointerdown", onPress(true));
addEventListener("pointerup", onPress(false));
// a finger that scrolls the question
addEventListener("pointercancel", onPress(false));

/** A double click counts once: its second click could answer the next confirmation. */
const onClick = (button: HTMLButtonElement, isAccepted: boolean) =>
  button.addEventListener("click", (event) => {
    if (event.detail <= 1) answer(isAccepted, event);
  });

onClick(buttons.accept, true);
onClick(buttons.reject, false);

const TAGS: readonly string[] = ["div", "p", "pre", "samp", "ul", "li"];

/** Text stays text: nothing that is asked can become markup or a script here. */
const draw = (item: ConfirmationContent): Node => {
  if (typeof item === "string") return document.createTextNode(item);
  if (!TAGS.includes(item.tag)) throw new Error(`A question can't hold the element ${item.tag}`);
  const element = document.createElement(item.tag);
  element.className = item.class ?? "";
  element.setAttribute("elementtiming", "question");
  element.append(...item.content.map(draw));
  return element;
};

allowAccept(false);
confirmation.onContents((question) => {
  // the second click of somebody who believes that the first one was lost
  const hasJustAnswered = performance.now() - answeredAt < READING_AGAIN_MS;
  readingMs = openId || hasJustAnswered || question.followsManyClicks ? READING_AGAIN_MS : READING_MS;
  openId = question.id;
  isOnScreen = false;
  row.className = "";
  applyTheme(question.theme);
  title.textContent = question.title;
  content.replaceChildren(...question.content.map(draw));
  content.scrollTop = 0;
  allowAcceptLater();
  // focuses neither button: a key press that was meant for the wallet page must not answer
  dialog.focus();
});

for (const font of document.fonts) font.load().catch(() => {});

const reportHeight = async () => {
  await document.fonts.ready;
  // the view may be lower than its content
  dialog.style.maxHeight = "none";
  const { offsetHeight } = dialog;
  dialog.style.maxHeight = "";
  confirmation.reportHeight(offsetHeight);
};

confirmation.onHeightAsked(reportHeight);
// The confirmation may arrive before the view has its final width.
let { innerWidth: width } = window;
addEventListener("resize", () => {
  if (innerWidth === width) return;
  width = innerWidth;
  void reportHeight();
});
