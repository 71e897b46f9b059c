import type { FrameNotice, MenuEntry } from "../messages.ts";
import { keepKeyboard } from "./keyboard.ts";

type Tell = (notice: FrameNotice) => void;

const element = <K extends keyof HTMLElementTagNameMap>(
  tag: K,
  className: string,
  ...children: (Node | string)[]
): HTMLElementTagNameMap[K] => {
  const made = document.createElement(tag);
  made.className = className;
  made.append(...children);
  return made;
};

/** "&View" is shown as "View" with its first letter underlined. */
const labelOf = (label: string): Node[] => {
  const [before = "", after = ""] = label.split(/&(?=\S)/, 2);
  if (!after) return [document.createTextNode(before)];
  return [document.createTextNode(before), element("u", "", after.charAt(0)), document.createTextNode(after.slice(1))];
};

let closeOpen = () => {};

const openList = (entries: MenuEntry[], { x, y }: { x: number; y: number }, tell: Tell, closed: () => void): void => {
  closeOpen();
  // above the pages, which would otherwise receive the click that closes the list
  const shade = element("div", "shade");
  const list = element("div", "list");
  list.role = "menu";
  // an editing command applies to the page that had the focus
  const giveKeyboardBack = keepKeyboard(list);
  const close = () => {
    closeOpen = () => {};
    shade.remove();
    list.remove();
    giveKeyboardBack();
    closed();
  };
  closeOpen = close;
  shade.addEventListener("mousedown", (event) => {
    // the default action would move the focus away from the element that has just received it
    event.preventDefault();
    close();
  });
  list.addEventListener("keydown", (event) => {
    const items = [...list.querySelectorAll("button")];
    const at = items.indexOf(document.activeElement as HTMLButtonElement);
    if (event.key === "Escape") close();
    if (event.key === "ArrowDown") items[(at + 1) % items.length]?.focus();
    if (event.key === "ArrowUp") items.at(at - 1)?.focus();
  });
  for (const { id, type, label, accelerator, isEnabled, entries: inner } of entries) {
    if (type === "separator") {
      list.append(element("hr", ""));
      continue;
    }
    const item = element(
      "button",
      "item",
      element("span", "", ...labelOf(label)),
      element("span", "shortcut", accelerator),
    );
    item.role = "menuitem";
    item.disabled = !isEnabled;
    item.addEventListener("click", (event) => {
      if (type === "submenu") return openList(inner, { x: event.clientX, y: event.clientY }, tell, () => {});
      tell({ type: "clicked", id });
      close();
    });
    list.append(item);
  }
  document.body.append(shade, list);
  list.style.left = `${Math.max(0, Math.min(x, innerWidth - list.offsetWidth))}px`;
  list.style.top = `${Math.max(0, Math.min(y, innerHeight - list.offsetHeight))}px`;
  list.querySelector("button")?.focus();
};

let drawn = "";

export const drawBar = (bar: HTMLElement, entries: MenuEntry[], tell: Tell): void => {
  // the same menu is sent again whenever a page has loaded, which must not close an open list
  if (JSON.stringify(entries) === drawn) return;
  drawn = JSON.stringify(entries);
  closeOpen();
  bar.replaceChildren(
    ...entries.map((entry) => {
      const item = element("button", "bar-item", ...labelOf(entry.label));
      item.role = "menuitem";
      // the page keeps the focus until the click, so that it can be restored
      item.addEventListener("mousedown", (event) => event.preventDefault());
      item.addEventListener("click", () => {
        const { left, bottom } = item.getBoundingClientRect();
        if (entry.type === "submenu") openList(entry.entries, { x: left, y: bottom }, tell, () => {});
        else tell({ type: "clicked", id: entry.id });
      });
      return item;
    }),
  );
};

export const showPopup = (entries: MenuEntry[], place: { x: number; y: number }, tell: Tell): void =>
  openList(entries, place, tell, () => tell({ type: "popupClosed" }));
