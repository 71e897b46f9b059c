/**
 * Paths that the page may neither read nor write. It may use any other path that its user types, but a file in the
 * folders of the application, its data or its programs may contain a secret, or become a wallet, a setting, or code that
 * runs at the next start.
 */
import { realpathSync } from "node:fs";
import { homedir } from "node:os";
import { basename, dirname, isAbsolute, join, relative, resolve, sep } from "node:path";
import { getLibraryPath } from "./libtradec.ts";
import { getAppDataDirectory, getExecutablePath, getVavaPath } from "./paths.ts";
import { getProgramOptions } from "./programOptions.ts";

/** Resolves symbolic links in the existing part of the path, and other spellings where case does not matter. */
const realPath = (path: string): string => {
  try {
    return realpathSync.native(path);
  } catch {
    const parent = dirname(path);
    return parent === path ? path : join(realPath(parent), basename(path));
  }
};

const protectedFolders = (): string[] => [
  getAppDataDirectory(),
  getVavaPath(),
  dirname(getExecutablePath("vava", getProgramOptions().customBinPath)),
  dirname(getLibraryPath()),
  // the application with its sources, from which it may be built again, and the program that runs it
  join(import.meta.dirname, "../.."),
  dirname(process.execPath),
  // the data of running programs, such as their environment
  "/proc",
  // only root can write here, and some of the files are run
  "/etc",
];

/** The path from the folder to the target; undefined if the target is outside. */
const wayFrom = (folder: string, target: string): string | undefined => {
  const way = relative(realPath(resolve(folder)), realPath(resolve(target)));
  return way === ".." || way.startsWith(`..${sep}`) || isAbsolute(way) ? undefined : way;
};

export const isBelow = (folder: string, target: string): boolean => wayFrom(folder, target) !== undefined;

/**
 * Where the system and other programs look for code: a new file there could run at the next login, such as one in
 * `.config/autostart`, or be loaded in place of a missing package.
 */
const isLoadedByOthers = (path: string): boolean => {
  const folders = (wayFrom(homedir(), path) ?? "").split(sep);
  const isSystemFolder = ["AppData", "Library"].includes(folders[0] ?? "");
  return isSystemFolder || folders.some((name) => name.startsWith(".")) || resolve(path).includes("node_modules");
};

/** A program that is started with such a file would write wherever it says. */
const configuresProgram = (path: string): boolean => /^(vava|vavidurid|zerira)\.conf/i.test(basename(path));

export const isProtectedPath = (path: string): boolean =>
  isLoadedByOthers(path) || configuresProgram(path) || protectedFolders().some((folder) => isBelow(folder, path));
