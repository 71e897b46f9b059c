import { realpathSync } from "node:fs";
import { isAbsolute, relative, resolve, sep } from "node:path";
import { followLinks } from "#app/helpers/files.ts";

/** Unlike other real paths, the system's own has one spelling where case does not matter. */
const realPath = (path: string) => followLinks(resolve(path), realpathSync.native);

/** Whether the target is the folder itself or lies in it. Neither needs to exist. */
export const isBelow = (folder: string, target: string): boolean => {
  const way = relative(realPath(folder), realPath(target));
  return way !== ".." && !way.startsWith(`..${sep}`) && !isAbsolute(way);
};
