import { isAbsolute, relative, resolve, sep } from "node:path";
import { followLinks } from "#app/helpers/files.ts";

/** Whether the target is the folder itself or lies in it. Neither needs to exist. */
export const isBelow = (folder: string, target: string): boolean => {
  const way = relative(followLinks(resolve(folder)), followLinks(resolve(target)));
  return way !== ".." && !way.startsWith(`..${sep}`) && !isAbsolute(way);
};
