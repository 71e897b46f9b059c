/** Message boxes and file dialogs, shown in a window's frame document. */
import { readdir } from "node:fs/promises";
import { homedir } from "node:os";
import { basename, dirname, resolve } from "node:path";
import type { Dialog, MessageBoxOptions, OpenDialogOptions, SaveDialogOptions } from "electron";
import { Frame } from "./frame.ts";
import { ShellWindow } from "./window.ts";

/**
 * Message boxes and file dialogs share this counter, because several can be open in one frame and
 * each picks out its own answers by number.
 */
let last = 0;

/** The given window, or else the focused one. */
const frameOf = (parent: unknown): Frame => {
  const frame = parent instanceof ShellWindow ? parent.frame : ShellWindow.getAllWindows()[0]?.frame;
  if (!(frame instanceof Frame)) throw new Error("A dialog needs an open window.");
  return frame;
};

/** Electron's dialog functions take the parent window as an optional first argument. */
const split = <T>(args: unknown[]): { parent: unknown; options: T } =>
  args.length > 1 || args[0] instanceof ShellWindow
    ? { parent: args[0], options: (args[1] ?? {}) as T }
    : { parent: undefined, options: (args[0] ?? {}) as T };

/**
 * Resolves when the frame's document reports a pressed button for this box's number. No checkbox
 * is passed on to the document, hence the constant `checkboxChecked`.
 */
const showMessageBox = (...args: unknown[]) => {
  const { parent, options } = split<MessageBoxOptions>(args);
  const { type = "none", title = "", message, detail = "", buttons = ["OK"], defaultId = 0, cancelId } = options;
  const frame = frameOf(parent);
  const number = ++last;
  // The button reported when the box is dismissed without pressing one. Without a `cancelId`,
  // ["Save", "No"] gives 1; ["OK"] has no match, so the -1 from `findIndex` is raised to 0.
  const cancel =
    cancelId ??
    Math.max(
      0,
      buttons.findIndex((button) => /^(cancel|no)$/i.test(button)),
    );
  return new Promise<{ response: number; checkboxChecked: boolean }>((keep) => {
    // Every box on this frame hears every answer, so those with other numbers are skipped and the
    // listener stays until its own arrives.
    const answered = (answer: { number: number; button: number }) => {
      if (answer.number !== number) return;
      frame.off("answered", answered);
      keep({ response: answer.button, checkboxChecked: false });
    };
    frame.on("answered", answered);
    frame.tell({
      type: "messageBox",
      box: { number, type, title, message, detail, buttons, defaultId, cancelId: cancel },
    });
  });
};

const list = async (folder: string, extensions: string[]): Promise<{ name: string; isFolder: boolean }[]> => {
  // A folder that can't be read is shown as empty instead of failing the dialog.
  const entries = await readdir(folder, { withFileTypes: true }).catch(() => []);
  // The name is lowered before comparing, so "Report.TXT" fits the extension "txt". The dot is
  // part of the comparison: "mytxt" does not fit.
  const fits = (name: string) =>
    extensions.length === 0 ||
    extensions.includes("*") ||
    extensions.some((one) => name.toLowerCase().endsWith(`.${one}`));
  // Names with a leading dot are hidden. Folders stay whatever the filters say, so that the user
  // can walk through them, and come before the files.
  return entries
    .map((entry) => ({ name: entry.name, isFolder: entry.isDirectory() }))
    .filter(({ name, isFolder }) => !name.startsWith(".") && (isFolder || fits(name)))
    .sort((a, b) => Number(b.isFolder) - Number(a.isFolder) || a.name.localeCompare(b.name));
};

/**
 * Resolves with absolute paths, or with an empty array if the user cancelled. Until then it also
 * serves the box with the entries of each folder that the user opens.
 */
const chooseFiles = (kind: "open" | "save", args: unknown[]): Promise<string[]> => {
  const { parent, options } = split<OpenDialogOptions & SaveDialogOptions>(args);
  const frame = frameOf(parent);
  const number = ++last;
  const start = resolve(options.defaultPath ?? homedir());
  // A default path for saving names a file: "/home/a/notes.txt" opens the folder "/home/a" with
  // "notes.txt" filled in. For opening, the whole path is taken as the folder.
  const isFile = kind === "save" && options.defaultPath !== undefined;
  const properties: string[] = options.properties ?? [];
  const extensions = (options.filters ?? []).flatMap((filter) => filter.extensions);
  const tellFolder = async (folder: string) =>
    frame.tell({ type: "folder", list: { number, folder, entries: await list(folder, extensions) } });
  return new Promise((keep) => {
    const listFolder = (asked: { number: number; folder: string }) => {
      // The parent entry arrives as a path such as "/home/a/..", which `resolve` turns into
      // "/home".
      if (asked.number === number) tellFolder(resolve(asked.folder));
    };
    const chosen = (choice: { number: number; paths: string[] }) => {
      if (choice.number !== number) return;
      // The frame outlives the dialog, so both listeners have to go or they would pile up with
      // each dialog.
      frame.off("chosen", chosen).off("listFolder", listFolder);
      keep(choice.paths.map((path) => resolve(path)));
    };
    frame.on("chosen", chosen).on("listFolder", listFolder);
    const folder = isFile ? dirname(start) : start;
    const box = {
      number,
      kind,
      title: options.title ?? (kind === "open" ? "Open" : "Save"),
      button: options.buttonLabel ?? (kind === "open" ? "Open" : "Save"),
      folder,
      name: isFile ? basename(start) : "",
      picksFolders: properties.includes("openDirectory"),
      picksMany: properties.includes("multiSelections"),
    };
    // The box has to be sent before its entries, since the document drops a folder list whose
    // number it doesn't know yet.
    frame.tell({ type: "fileBox", box });
    tellFolder(folder);
  });
};

export const dialog: Pick<Dialog, "showMessageBox" | "showErrorBox" | "showOpenDialog" | "showSaveDialog"> = {
  showMessageBox,
  // Returns at once: nothing waits for the user to answer the box.
  showErrorBox: (title, content) => {
    console.error(`${title}\n${content}`);
    // before the first window there is only the terminal, like in Electron on Linux
    if (ShellWindow.getAllWindows().length > 0)
      showMessageBox({ type: "error", title, message: title, detail: content });
  },
  showOpenDialog: async (...args: unknown[]) => {
    const filePaths = await chooseFiles("open", args);
    return { canceled: filePaths.length === 0, filePaths };
  },
  showSaveDialog: async (...args: unknown[]) => {
    // Cancelling yields an empty array, so the default "" stands for it here and sets `canceled`
    // below.
    const [filePath = ""] = await chooseFiles("save", args);
    return { canceled: filePath === "", filePath };
  },
};
