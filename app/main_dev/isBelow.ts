import { realpathSync } from "node:fs";
import { basename, dirname, isAbsolute, join, relative, resolve, sep } from "node:path";

/** Resolves symbolic links in the existing part of the path, and other spellings where case does not matter. */
const realPath = (path: string): string => {
  try {
    return realpathSync.native(path);
  } catch {
    const parent = dirname(path);
    return parent === path ? path : join(realPath(parent), basename(path));
  }
};

/** Whether the target is the folder itself or lies in it. Neither needs to exist. */
export const isBelow = (folder: string, target: string): boolean => {
  const way = relative(realPath(resolve(folder)), realPath(resolve(target)));
  return way !== ".." && !way.startsWith(`..${sep}`) && !isAbsolute(way);
};
