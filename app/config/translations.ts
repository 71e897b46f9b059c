/** Reads the texts of the translated languages from their files, for the main process and the bridge. */
import { readFileSync } from "node:fs";
import { join } from "node:path";

/** The build puts the folder beside the programs. */
export const translationsIn =
  (folder: string) =>
  (key: string): Record<string, string> =>
    JSON.parse(readFileSync(join(folder, `${key}.json`), "utf8"));
