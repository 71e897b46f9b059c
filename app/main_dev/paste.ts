/**
 * Pastes for the user. If he has copied a file or folder, the page gets its path only: from Chromium, it would also get the
 * file, or everything in the folder.
 */
import type { Clipboard, Input, WebContents } from "electron";
import { logError } from "./logging.ts";

type Page = Pick<WebContents, "insertText" | "paste"> & { on: WebContents["on"] };

const isPasteKey = ({ type, key, code, control, meta, shift }: Input): boolean => {
  if (type !== "keyDown") return false;
  if (key === "Paste") return true;
  if (key === "Insert") return shift;
  // in other alphabets, the place of the key counts
  return (control || meta) && (key.toLowerCase() === "v" || (code === "KeyV" && !/^[ -~]$/.test(key)));
};

/** Replaces the page's own pasting with keys. Returns a function that does the same for a menu. */
export const pasteFor = (page: Page, clipboard: Pick<Clipboard, "has" | "readText">): (() => void) => {
  const paste = async () => {
    if (await clipboard.has("text/uri-list")) await page.insertText(await clipboard.readText());
    else page.paste();
  };
  const pasteOrLog = () => {
    paste().catch((error) => logError("Error pasting", error));
  };
  page.on("before-input-event", (event, input) => {
    // the page gets no input while it is covered
    if (event.defaultPrevented || !isPasteKey(input)) return;
    event.preventDefault();
    pasteOrLog();
  });
  return pasteOrLog;
};
