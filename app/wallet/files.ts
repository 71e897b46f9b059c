/** Access to the files that the user chose. The page receives random handles instead of file descriptors. */
import * as fs from "node:fs";
import { dirname, join, resolve } from "node:path";
import { followLinks, readChosenFile, replaceChosenFile } from "#app/helpers/files.ts";
import { makeRandomString } from "#app/helpers/strings.ts";
import type { ChosenPaths } from "./chosenPaths.ts";
import type { Confirmations } from "./confirmation.ts";
import type { MainProcess } from "./mainProcess.ts";
import type { FsBridge } from "./surface/files.ts";

/**
 * The data are written only when the file is closed: a failed export, or one whose page was closed, changes nothing on
 * the disk. `found` identifies the file that the user agreed to replace.
 */
type OpenFile = { path: string; found: string | undefined; parts: Uint8Array[] };

/** What the rest of the bridge uses of them. */
export type ChosenFiles = Omit<FsBridge, "readFileSync"> & { readFileSync: (path: string) => Buffer };

/** Changes with the file's content; undefined for a missing file. */
const identify = (path: string): string | undefined => {
  const file = fs.statSync(path, { throwIfNoEntry: false });
  return file && [file.dev, file.ino, file.size, file.mtimeMs].join();
};

/**
 * The page itself only exports lists, and reads only firmware. A user who wants the application to start with his computer would
 * also agree to a file that starts any program, and one who restores a wallet to a packed copy of it.
 */
export const pageFiles = (files: ChosenFiles): FsBridge => ({
  ...files,
  readFileSync: ((path: string, options?: BufferEncoding | { encoding?: BufferEncoding } | null) => {
    const content = files.readFileSync(path);
    if (content.toString("latin1", 0, 3) !== "TRZ") throw new Error(`${path} is no firmware for a Trezor`);
    const encoding = typeof options === "string" ? options : options?.encoding;
    return encoding ? content.toString(encoding) : content;
  }) as FsBridge["readFileSync"],
  openWritable: (path) => {
    if (!/\.csv$/i.test(path)) throw new Error("The name of an exported file must end with .csv");
    return files.openWritable(path);
  },
});

export const fileCalls = (
  { request }: Pick<MainProcess, "request">,
  paths: ChosenPaths,
  confirmations: Pick<Confirmations, "typedPath">,
): ChosenFiles => {
  const openFiles = new Map<string, OpenFile>();
  /** The files that the user agreed to replace when confirming their path, as `identify` returned them. */
  const replaceable = new Set<unknown>();

  const openFile = (handle: string): OpenFile => {
    const file = openFiles.get(handle);
    if (!file) throw new Error(`id ${handle} not a previously opened file`);
    return file;
  };

  const confirmOverwrite = (path: string) => {
    if (request("confirm-file-overwrite", path) === true) return;
    paths.forget("write", path);
    throw new Error("User canceled file overwrite");
  };

  return {
    confirmPath: async (path, use) => {
      if (paths.isChosen(use, path)) return;
      const place = followLinks(resolve(path));
      // no error may tell the page about a path before the user has agreed
      const replaced = use === "write" && fs.existsSync(place) ? identify(place) : undefined;
      await confirmations.typedPath(replaced ? "replace" : use, place);
      paths.choose(use, path, place);
      if (replaced) replaceable.add(replaced);
    },
    openWritable: (given) => {
      // an empty path is no file, but its temporary one would lie in the working directory
      if (!given) throw new Error("No file was chosen");
      const path = paths.require("write", given);
      const found = identify(path);
      if (found && !replaceable.has(found)) confirmOverwrite(path);
      // a missing permission is detected now instead of at the end
      fs.accessSync(dirname(path), fs.constants.W_OK);
      if (found) fs.closeSync(fs.openSync(path, "r+"));
      const handle = makeRandomString(32);
      openFiles.set(handle, { path, found, parts: [] });
      return handle;
    },
    writeSync: (handle, data) => {
      const bytes = typeof data === "string" ? Buffer.from(data) : data;
      openFile(handle).parts.push(bytes);
      return bytes.length;
    },
    closeSync: (handle, isGivenUp = false) => {
      const { path, found, parts } = openFile(handle);
      openFiles.delete(handle);
      if (isGivenUp) return;
      // since it was opened, the user may have refused to overwrite it, or another user may have put a link there
      paths.require("write", path);
      const current = identify(path);
      // somebody has written this file since it was opened
      if (current !== undefined && current !== found) confirmOverwrite(path);
      replaceChosenFile(path, Buffer.concat(parts));
    },
    readFileSync: (path: string) => readChosenFile(paths.require("read", path)),
    joinPaths: join,
  };
};
