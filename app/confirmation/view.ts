/** The confirmation view's page: shows the confirmation and sends the user's answer, once. */
import "./view.css";
import type { ConfirmationContent } from "#app/constants/channels.ts";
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
const buttons = { accept: byId("accept") as HTMLButtonElement, reject: byId("reject") as HTMLButtonElement };

/** The theme's colours as CSS variables, like in the wallet page. */
const applyTheme = (stored: string) => {
  const theme = isDark(stored) ? "dark" : "light";
  document.body.className = `theme-${theme}`;
  const column = theme === "dark" ? 1 : 0;
  for (const [key, pair] of Object.entries(values)) document.body.style.setProperty(`--${key}`, pair[column]);
};

const allowAnswer = (isAllowed: boolean) => {
  buttons.accept.disabled = !isAllowed;
  buttons.reject.disabled = !isAllowed;
};

/**
 * A page could ask in the very moment in which its user clicks where the button will be: that click accepts nothing. The
 * same applies when something that covered the question has just gone.
 */
const READING_MS = 500;
let untilRead: ReturnType<typeof setTimeout> | undefined;

const holdAccept = () => {
  clearTimeout(untilRead);
  buttons.accept.disabled = true;
};

const allowAcceptLater = () => {
  holdAccept();
  untilRead = setTimeout(() => allowAnswer(true), READING_MS);
};

addEventListener("blur", holdAccept);
addEventListener("focus", () => {
  if (!buttons.reject.disabled) allowAcceptLater();
});

const answer = (isAccepted: boolean) => {
  if (buttons[isAccepted ? "accept" : "reject"].disabled) return;
  clearTimeout(untilRead);
  allowAnswer(false);
  confirmation.reply(isAccepted);
  title.replaceChildren();
  content.replaceChildren();
};

/** A double click counts once: its second click could answer the next confirmation. */
const onClick = (button: HTMLButtonElement, isAccepted: boolean) =>
  button.addEventListener("click", ({ detail }) => {
    if (detail <= 1) answer(isAccepted);
  });

onClick(buttons.accept, true);
onClick(buttons.reject, false);
addEventListener("keydown", ({ key }) => {
  if (key === "Escape") answer(false);
});

const TAGS: readonly string[] = ["div", "p", "pre", "samp", "ul", "li"];

/** Text stays text: nothing that is asked can become markup or a script here. */
const draw = (item: ConfirmationContent): Node => {
  if (typeof item === "string") return document.createTextNode(item);
  if (!TAGS.includes(item.tag)) throw new Error(`A question can't hold the element ${item.tag}`);
  const element = document.createElement(item.tag);
  element.className = item.class ?? "";
  element.append(...item.content.map(draw));
  return element;
};

allowAnswer(false);
confirmation.onContents((contents) => {
  buttons.reject.disabled = false;
  applyTheme(contents.theme);
  title.textContent = contents.title;
  content.replaceChildren(...contents.content.map(draw));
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
