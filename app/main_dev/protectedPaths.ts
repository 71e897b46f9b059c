/**
 * Paths to which the page may not write. It may write to any other path that its user types, but a file in the folders
 * of the application, its data or its programs could become a wallet, a setting, or code that runs at the next start.
 */
import { realpathSync } from "node:fs";
import { basename, dirname, isAbsolute, join, relative, resolve } from "node:path";
import { getAppDataDirectory, getExecutablePath, getVavaPath } from "./paths.ts";
import { getProgramOptions } from "./programOptions.ts";

/** Resolves symbolic links in the existing part of the path. */
const realPath = (path: string): string => {
  try {
    return realpathSync(path);
  } catch {
    const parent = dirname(path);
    return parent === path ? path : join(realPath(parent), basename(path));
  }
};

const protectedFolders = (): string[] => [
  getAppDataDirectory(),
  getVavaPath(),
  dirname(getExecutablePath("vava", getProgramOptions().customBinPath)),
  // the application's own folder, and the working directory, from which libraries are loaded
  import.meta.dirname,
  join(process.cwd(), "modules"),
  ...(process.env.QUELMONT_LIBTRADEC ? [dirname(process.env.QUELMONT_LIBTRADEC)] : []),
];

export const isProtectedPath = (path: string): boolean => {
  const target = realPath(resolve(path));
  return protectedFolders().some((folder) => {
    const way = relative(realPath(resolve(folder)), target);
    return !way.startsWith("..") && !isAbsolute(way);
  });
};
