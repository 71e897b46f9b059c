/** The files that the user chose. The page holds random handles, never descriptors. */
import * as fs from "node:fs";
import { join } from "node:path";
import { makeRandomString } from "#app/helpers/strings.ts";
import type { MainProcess } from "./mainProcess.ts";
import type { FsBridge } from "./surface.ts";

/** Written beside its place and moved there when it is closed: a failed export leaves the old file as it was. */
type OpenFile = { descriptor: number; temporary: string; path: string; failure?: unknown };

export const fileCalls = ({ request }: Pick<MainProcess, "request">): FsBridge => {
  const openFiles = new Map<string, OpenFile>();

  const openFile = (handle: string): OpenFile => {
    const file = openFiles.get(handle);
    if (!file) throw new Error(`id ${handle} not a previously opened file`);
    return file;
  };

  return {
    openWritable: (chosenPath) => {
      const isThere = fs.existsSync(chosenPath);
      if (isThere && request("confirm-file-overwrite", chosenPath) !== true) {
        throw new Error("User canceled file overwrite");
      }
      // a link keeps pointing at its file, and what may not be written fails now instead of at the end
      const path = isThere ? fs.realpathSync(chosenPath) : chosenPath;
      if (isThere) fs.closeSync(fs.openSync(path, "r+"));
      const handle = makeRandomString(32);
      const temporary = `${path}.${handle.slice(0, 8)}.tmp`;
      const descriptor = fs.openSync(temporary, "wx", 0o600);
      if (isThere) fs.fchmodSync(descriptor, fs.statSync(path).mode & 0o777);
      openFiles.set(handle, { descriptor, temporary, path });
      return handle;
    },
    writeSync: (handle, data) => {
      const file = openFile(handle);
      const bytes = typeof data === "string" ? Buffer.from(data) : data;
      try {
        for (let written = 0; written < bytes.length; ) {
          written += fs.writeSync(file.descriptor, bytes, written);
        }
      } catch (error) {
        file.failure = error;
        throw error;
      }
      return bytes.length;
    },
    closeSync: (handle) => {
      const { descriptor, temporary, path, failure } = openFile(handle);
      openFiles.delete(handle);
      try {
        fs.closeSync(descriptor);
        if (failure) throw failure;
        fs.renameSync(temporary, path);
      } catch (error) {
        fs.rmSync(temporary, { force: true });
        throw error;
      }
    },
    readFileSync: fs.readFileSync as FsBridge["readFileSync"],
    joinPaths: join,
  };
};
