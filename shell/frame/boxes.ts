/** Message boxes and file dialogs. */
import type { FileBox, FolderList, FrameNotice, MessageBox } from "../messages.ts";
import { keepKeyboard } from "./keyboard.ts";

type Tell = (notice: FrameNotice) => void;

/**
 * Builds a box without showing it: the caller inserts its content before the footer and then calls
 * `showModal`. However the box closes, the `close` listener removes it from the document and gives
 * the keyboard back.
 */
const openBox = (title: string, cancelled: () => void): { box: HTMLDialogElement; footer: HTMLElement } => {
  const box = document.createElement("dialog");
  const heading = document.createElement("h1");
  const footer = document.createElement("footer");
  heading.textContent = title;
  box.ariaLabel = title;
  box.append(heading, footer);
  // Fires when the user dismisses the box, for example with Escape, and the browser then closes it
  // by itself. Calling `close()` from a button does not fire it, so a button's answer isn't
  // followed by a cancelling one.
  box.addEventListener("cancel", cancelled);
  const giveKeyboardBack = keepKeyboard(box);
  box.addEventListener("close", () => {
    box.remove();
    giveKeyboardBack();
  });
  document.body.append(box);
  return { box, footer };
};

const button = (label: string, clicked: () => void): HTMLButtonElement => {
  const made = document.createElement("button");
  made.textContent = label;
  // the second click of a double click was meant for the page, which may have caused this box with the first one
  made.addEventListener("click", ({ detail }) => {
    // A button activated from the keyboard has a `detail` of 0 and passes as well.
    if (detail <= 1) clicked();
  });
  return made;
};

export const showMessageBox = (
  { number, title, message, detail, buttons, defaultId, cancelId }: MessageBox,
  tell: Tell,
): void => {
  const answer = (chosen: number) => tell({ type: "answered", number, button: chosen });
  const { box, footer } = openBox(title || message, () => answer(cancelId));
  // Leaves out what the heading already says: title and message "Error" with detail "Disk full"
  // give one paragraph, "Disk full". Without a title the message is the heading.
  for (const text of [title ? message : "", detail].filter((one) => one && one !== title)) {
    const line = document.createElement("p");
    line.textContent = text;
    footer.before(line);
  }
  const made = buttons.map((label, index) =>
    button(label, () => {
      answer(index);
      box.close();
    }),
  );
  footer.append(...made);
  box.showModal();
  // Has to follow `showModal`, which sets the focus itself. A `defaultId` outside the buttons
  // leaves that choice in place.
  made[defaultId]?.focus();
};

/**
 * The file boxes on display by number, so that `showFolder` can find the one that a list belongs
 * to.
 */
const open = new Map<number, { list: HTMLSelectElement; path: HTMLInputElement; folder: string }>();

/**
 * Drops one trailing slash first, so "/" and "etc" give "/etc" and not "//etc".
 */
const join = (folder: string, name: string) => `${folder.replace(/\/$/, "")}/${name}`;

/** The path can be typed or chosen from the list; folders open with a double click. */
export const showFileBox = (file: FileBox, tell: Tell): void => {
  const { number, kind, title, folder, name, picksFolders, picksMany } = file;
  // Ends the box's part in the exchange: a folder list that arrives later finds no entry and is
  // ignored. Empty `paths` mean cancelled.
  const finish = (paths: string[]) => {
    open.delete(number);
    tell({ type: "chosen", number, paths });
  };
  const { box, footer } = openBox(title, () => finish([]));
  const path = document.createElement("input");
  const list = document.createElement("select");
  path.ariaLabel = "Path";
  path.value = name ? join(folder, name) : "";
  path.placeholder = folder;
  list.ariaLabel = "Files";
  list.size = 12;
  list.multiple = picksMany;
  // One object is shared by the map and the listeners below, which therefore see the folder that
  // `showFolder` sets later.
  const state = { list, path, folder };
  open.set(number, state);

  const accept = () => {
    const picked = [...list.selectedOptions].map((option) => join(state.folder, option.value));
    // Several selected entries win over the text field; otherwise the field counts, including what
    // was typed after selecting. If it is empty, a folder picker takes the folder on display, and
    // other boxes stay open.
    const paths = picksMany && picked.length > 1 ? picked : [path.value || (picksFolders ? state.folder : "")];
    if (!paths[0]) return;
    finish(paths);
    box.close();
  };
  const cancel = button("Cancel", () => {
    finish([]);
    box.close();
  });
  list.addEventListener("change", () => {
    const [option] = list.selectedOptions;
    if (!option || option.value === "..") return;
    // When saving, with "/home/a.txt" in the field, selecting the folder "docs" in "/home" makes
    // it "/home/docs/a.txt".
    const isFolder = option.dataset.folder === "true";
    if (!isFolder || picksFolders) path.value = join(state.folder, option.value);
    // choosing a folder keeps the name of the new file
    else if (kind === "save") path.value = join(join(state.folder, option.value), path.value.split("/").at(-1) ?? "");
  });
  list.addEventListener("dblclick", () => {
    const [option] = list.selectedOptions;
    // The box doesn't change folders itself: it asks the main process, whose reply comes in
    // through `showFolder`.
    if (option?.dataset.folder === "true")
      tell({ type: "listFolder", number, folder: join(state.folder, option.value) });
    else accept();
  });
  path.addEventListener("keydown", (event) => {
    if (event.key === "Enter") accept();
  });
  footer.before(path, list);
  footer.append(cancel, button(file.button, accept));
  box.showModal();
  path.focus();
};

/**
 * Moves an open box to another folder and refills its list, leaving the text field's value as it
 * was.
 */
export const showFolder = ({ number, folder, entries }: FolderList): void => {
  const state = open.get(number);
  if (!state) return;
  state.folder = folder;
  state.path.placeholder = folder;
  state.list.replaceChildren(
    ...[{ name: "..", isFolder: true }, ...entries].map(({ name, isFolder }) => {
      // The slash is for display only; the value stays the bare name, which `join` needs.
      const option = new Option(isFolder ? `${name}/` : name, name);
      option.dataset.folder = String(isFolder);
      return option;
    }),
  );
};
