/** Access to the files that the user chose. The page receives random handles instead of file descriptors. */
import * as fs from "node:fs";
import { dirname, join } from "node:path";
import { replaceFile } from "#app/helpers/files.ts";
import { makeRandomString } from "#app/helpers/strings.ts";
import type { MainProcess } from "./mainProcess.ts";
import type { FsBridge } from "./surface/files.ts";

/**
 * The data are written only when the file is closed: a failed export, or one whose page was closed, changes nothing on
 * the disk.
 */
type OpenFile = { path: string; parts: Uint8Array[] };

export const fileCalls = ({ request }: Pick<MainProcess, "request">): FsBridge => {
  const openFiles = new Map<string, OpenFile>();

  const openFile = (handle: string): OpenFile => {
    const file = openFiles.get(handle);
    if (!file) throw new Error(`id ${handle} not a previously opened file`);
    return file;
  };

  return {
    openWritable: (chosenPath) => {
      if (request("is-protected-path", chosenPath))
        throw new Error(`${chosenPath} lies in a folder of the application or the system`);
      const isThere = fs.existsSync(chosenPath);
      if (isThere && request("confirm-file-overwrite", chosenPath) !== true) {
        throw new Error("User canceled file overwrite");
      }
      // a symbolic link is kept, and a missing permission is detected now instead of at the end
      const path = isThere ? fs.realpathSync(chosenPath) : chosenPath;
      fs.accessSync(dirname(path), fs.constants.W_OK);
      if (isThere) fs.closeSync(fs.openSync(path, "r+"));
      const handle = makeRandomString(32);
      openFiles.set(handle, { path, parts: [] });
      return handle;
    },
    writeSync: (handle, data) => {
      const bytes = typeof data === "string" ? Buffer.from(data) : data;
      openFile(handle).parts.push(bytes);
      return bytes.length;
    },
    closeSync: (handle, isGivenUp = false) => {
      const { path, parts } = openFile(handle);
      openFiles.delete(handle);
      if (!isGivenUp) replaceFile(path, Buffer.concat(parts), fs.existsSync(path) ? undefined : 0o600);
    },
    // a flag among the options could empty the file
    readFileSync: ((path: string, options?: BufferEncoding | { encoding?: BufferEncoding } | null) => {
      const encoding = typeof options === "string" ? options : options?.encoding;
      return fs.readFileSync(String(path), encoding ? { encoding } : undefined);
    }) as FsBridge["readFileSync"],
    joinPaths: join,
  };
};
