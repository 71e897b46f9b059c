/** The confirmation view's page: shows the confirmation and sends the user's answer, once. */
import "./view.css";
import type { ConfirmationContent } from "#app/constants/channels.ts";
import { errorReport } from "#app/helpers/errors.ts";
import { onUncaughtError } from "#app/helpers/uncaughtErrors.ts";
import { whenDisplayed } from "#app/helpers/whenDisplayed.ts";
import { isDark, values } from "#app/style/themes/values.ts";
import { endReading, refuseEarly, startCounting, startReading } from "./acceptButton.ts";
import type { ConfirmationBridge } from "./bridge.ts";

declare const confirmation: ConfirmationBridge;

onUncaughtError((what, error) => confirmation.logError(`${what}: ${errorReport(error, true)}`));

const byId = (id: string) => document.getElementById(id) as HTMLElement;
const dialog = byId("dialog");
const network = byId("network");
const title = byId("title");
const content = byId("content");

/** The theme's colours as CSS variables, like in the wallet page. */
const applyTheme = (stored: string) => {
  const theme = isDark(stored) ? "dark" : "light";
  document.body.className = `theme-${theme}`;
  const column = theme === "dark" ? 1 : 0;
  for (const [key, pair] of Object.entries(values)) document.body.style.setProperty(`--${key}`, pair[column]);
};

/** The id of the question that the user has not answered. */
let openId: string | undefined;

const answer = (isAccepted: boolean, event: Event) => {
  if (!openId || (isAccepted && refuseEarly(event))) return;
  confirmation.reply(openId, isAccepted);
  openId = undefined;
  endReading();
  title.replaceChildren();
  content.replaceChildren();
};

addEventListener("keydown", (event) => {
  if (event.key === "Escape") answer(false, event);
});

/** A double click counts once: its second click could answer the next confirmation. */
const onClick = (button: string, isAccepted: boolean) =>
  byId(button).addEventListener("click", (event) => {
    if (event.detail <= 1) answer(isAccepted, event);
  });

onClick("accept", true);
onClick("reject", false);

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

confirmation.onContents((question) => {
  openId = question.id;
  startReading(question.followsManyClicks);
  applyTheme(question.theme);
  network.textContent = question.network ? `Open wallet: ${question.network}` : "";
  network.className = question.network ?? "";
  title.textContent = question.title;
  content.replaceChildren(...question.content.map(draw));
  content.scrollTop = 0;
  whenDisplayed(() => {
    if (openId === question.id) startCounting();
  });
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
