/**
 * Where the page may not write, though it may write to any path that its user types: below the folders of the
 * application, its data and its programs, a file could become a wallet, a setting, or code that runs at the next start.
 */
import { realpathSync } from "node:fs";
import { basename, dirname, isAbsolute, join, relative, resolve } from "node:path";
import { getAppDataDirectory, getExecutablePath, getVavaPath } from "./paths.ts";
import { getProgramOptions } from "./programOptions.ts";

/** Follows links as far as the path exists. */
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
  // the application's own, with the libraries that are looked for below the working directory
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
