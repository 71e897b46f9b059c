/** The document of a window: its menu bar, its pages in frames, and the dialogs over them. */
import "./frame.css";
import type { FrameCommand, FrameNotice } from "../messages.ts";
import { showFileBox, showFolder, showMessageBox } from "./boxes.ts";
import { drawBar, showPopup } from "./menus.ts";

declare const toFrame: (notice: string) => void;
declare global {
  interface Window {
    shellFrame: (command: FrameCommand) => void;
    /** Commands that are sent with the document. */
    shellCommands: FrameCommand[];
  }
}

const tell = (notice: FrameNotice): void => toFrame(JSON.stringify(notice));
const bar = document.getElementById("menu") as HTMLElement;
const content = document.getElementById("content") as HTMLElement;

/** Returns the frame of a page, and creates it at the first call. */
const frameOf = (id: number, url: string, kind: "page" | "view"): HTMLIFrameElement => {
  const known = document.getElementById(`frame${id}`) as HTMLIFrameElement | null;
  if (known && known.dataset.url === url) return known;
  known?.remove();
  const frame = document.createElement("iframe");
  Object.assign(frame, { id: `frame${id}`, className: kind, src: url });
  frame.dataset.url = url;
  frame.allow = kind === "page" ? "usb; fullscreen; clipboard-write" : "";
  content.append(frame);
  return frame;
};

const tellSize = () => {
  const { outerWidth: width, outerHeight: height } = window;
  tell({ type: "resized", width, height, contentWidth: content.clientWidth, contentHeight: content.clientHeight });
};

const take = (command: FrameCommand): void => {
  switch (command.type) {
    case "title":
      document.title = command.title;
      break;
    case "menu":
      drawBar(bar, command.entries, tell);
      bar.hidden = !command.isVisible || command.entries.length === 0;
      break;
    case "popup":
      showPopup(command.entries, { x: command.x, y: command.y + content.offsetTop }, tell);
      break;
    case "page":
      frameOf(command.id, command.url, "page");
      break;
    case "reveal":
      // hidden instead of removed, so that the page keeps its size and can be laid out
      content.style.visibility = command.isVisible ? "" : "hidden";
      break;
    case "view":
      frameOf(command.id, command.url, "view").style.visibility = "hidden";
      break;
    case "place": {
      const { x, y, width, height } = command.area;
      const frame = document.getElementById(`frame${command.id}`);
      const place = { left: `${x}px`, top: `${y}px`, width: `${width}px`, height: `${height}px` };
      const visibility = command.isAttached ? "" : "hidden";
      if (frame) Object.assign(frame.style, place, { visibility, background: command.background });
      break;
    }
    case "again": {
      const frame = document.getElementById(`frame${command.id}`) as HTMLIFrameElement | null;
      if (frame) frame.src = frame.dataset.url as string;
      break;
    }
    case "focus":
      document.getElementById(`frame${command.id}`)?.focus();
      break;
    case "messageBox":
      showMessageBox(command.box, tell);
      break;
    case "fileBox":
      showFileBox(command.box, tell);
      break;
    case "folder":
      showFolder(command.list);
  }
};

window.shellFrame = take;
for (const command of window.shellCommands) take(command);
addEventListener("resize", tellSize);
// Asks the application before the window closes; Chromium only allows that if the page's handler requests a
// confirmation.
addEventListener("beforeunload", (event) => event.preventDefault());
tell({ type: "ready" });
tellSize();
