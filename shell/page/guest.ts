/**
 * Runs beside every page's scripts, in an isolated world: reports loads, right clicks, requests for new windows and
 * shortcut keys, and disables Chromium's own shortcuts (a new window, printing, reloading the frame).
 */
import type { PageNotice } from "../messages.ts";

declare const toShell: (notice: string) => void;

const tell = (notice: PageNotice) => toShell(JSON.stringify(notice));

const depth = window === window.top ? 0 : window.parent === window.top ? 1 : 2;
const browserKeys = /^(F3|F5|F7|F11|F12|C-[fghjnoprstuw]|C-S-[cijnrtw]|C-F5|C-[-+=0]|A-(ArrowLeft|ArrowRight|Home))$/;
const editable = "input:not([type=button],[type=checkbox],[type=radio],[type=submit],[type=range]),textarea";

addEventListener(
  "keydown",
  (event) => {
    const { key, code, ctrlKey: ctrl, altKey: alt, shiftKey: shift, metaKey: meta, repeat: isRepeat } = event;
    if (!ctrl && !alt && !meta && !/^F\d+$/.test(key)) return;
    const letter = key.length === 1 ? key.toLowerCase() : key;
    if (browserKeys.test(`${ctrl ? "C-" : ""}${alt ? "A-" : ""}${shift ? "S-" : ""}${letter}`)) event.preventDefault();
    tell({ type: "key", key, code, ctrl, alt, shift, meta, isRepeat });
  },
  true,
);

addEventListener("contextmenu", (event) => {
  event.preventDefault();
  const target = event.target as HTMLElement;
  const isEditable = target.isContentEditable || target.matches(editable);
  const field = target as HTMLInputElement;
  const selection = isEditable
    ? (field.value ?? "").slice(field.selectionStart ?? 0, field.selectionEnd ?? 0)
    : String(getSelection());
  tell({ type: "contextMenu", x: event.clientX, y: event.clientY, isEditable, selection });
});

addEventListener("windowwanted", (event) => tell({ type: "windowWanted", url: String((event as CustomEvent).detail) }));

// A frame loses its focused element when a menu takes the keyboard: this restores it afterwards.
let leftField: HTMLElement | undefined;
addEventListener("focusout", (event) => {
  const target = event.target as HTMLElement;
  leftField = target.matches(editable) ? target : undefined;
  // whether the focus left the page, or only the field, is known only a moment later
  setTimeout(() => {
    if (document.hasFocus()) leftField = undefined;
  });
});
addEventListener("focus", () => {
  if (document.activeElement === document.body) leftField?.focus({ preventScroll: true });
});

tell({ type: "started", url: location.href, depth });
const loaded = () => tell({ type: "loaded", url: location.href, depth, title: document.title });
if (document.readyState === "complete") loaded();
else addEventListener("load", loaded);
