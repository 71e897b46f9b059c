/** File operations of the main process and the bridge. */
import * as fs from "node:fs";
import { basename, dirname, isAbsolute, join, relative, resolve, sep } from "node:path";
import { makeRandomString } from "./strings.ts";

// Electron would take every file whose name ends with `.asar` for an archive of its own, and deny that there is another one.
process.noAsar = true;

/**
 * Replaces a file atomically: a reader finds either the old content or the new, also after a crash. Without a mode, an
 * existing file keeps its own.
 */
export const replaceFile = (file: string, content: string | Uint8Array, mode = modeOf(file)): void => {
  const temporary = `${file}.${makeRandomString(8)}.tmp`;
  try {
    const handle = fs.openSync(temporary, "wx", mode);
    try {
      // set again, since opening applies the process's umask
      if (mode !== undefined) fs.fchmodSync(handle, mode);
      fs.writeFileSync(handle, content);
      fs.fsyncSync(handle);
    } finally {
      fs.closeSync(handle);
    }
    renameOver(temporary, file);
  } catch (error) {
    fs.rmSync(temporary, { force: true });
    throw error;
  }
};

/**
 * Calls back with a path that leads only to this file or folder, as `followLinks` returned it. In another user's folder, its own
 * path can lead elsewhere at any moment, for example while the user is asked.
 */
const withPlace = <Result>(place: string, use: (path: string) => Result): Result => {
  if (process.platform !== "linux") return use(place);
  // a named pipe would block the process
  const handle = fs.openSync(place, fs.constants.O_RDONLY | fs.constants.O_NONBLOCK);
  try {
    const path = `/proc/self/fd/${handle}`;
    if (followLinks(path) !== place) throw new Error(`${place} leads to another place by now`);
    return use(path);
  } finally {
    fs.closeSync(handle);
  }
};

/** Replaces a file that the user chose. Other users can't read it, even if they could read the old one. */
export const replaceChosenFile = (file: string, content: string | Uint8Array): void =>
  withPlace(dirname(file), (folder) => replaceFile(join(folder, basename(file)), content, 0o600));

/** Reads a file that the user chose. */
export const readChosenFile = (file: string): Buffer => withPlace(file, (path) => fs.readFileSync(path));

/** Copies a file that the user chose. */
export const copyChosenFile = (file: string, copy: string): void =>
  withPlace(file, (path) => fs.copyFileSync(path, copy));

/** Files from somebody else, such as a wallet's directory, may contain links that lead to any file of the user. */
export const isLink = (file: string): boolean =>
  Boolean(fs.lstatSync(file, { throwIfNoEntry: false })?.isSymbolicLink());

/** The links below a directory from somebody else: a program would write to any file or folder through them. */
export const findLinks = (directory: string): string[] =>
  fs
    .readdirSync(directory, { withFileTypes: true, recursive: true })
    .filter((one) => one.isSymbolicLink())
    .map((link) => join(link.parentPath, link.name));

/** The drives of some Windows programs have no real paths. */
const mayLackPath = process.platform === "win32";

/**
 * Where a path leads, as the system itself follows it, in the one spelling that counts where case does not matter. What is missing
 * stays as it was given. Throws for an existing place without a proper name: a prepared link could lead there, and on from there.
 */
export const followLinks = (path: string): string => {
  try {
    const place = fs.realpathSync.native(path, "buffer");
    const name = place.toString();
    if (Buffer.from(name).equals(place)) return name;
  } catch {
    // missing, or handled below
  }
  if (fs.existsSync(path) && !mayLackPath) throw new Error(`${path} leads to a place without a proper name`);
  const parent = dirname(path);
  return parent === path ? path : join(followLinks(parent), basename(path));
};

/** Whether the target is the folder itself or lies in it. Neither needs to exist. */
export const isBelow = (folder: string, target: string): boolean => {
  const way = relative(followLinks(resolve(folder)), followLinks(resolve(target)));
  return way !== ".." && !way.startsWith(`..${sep}`) && !isAbsolute(way);
};

/** Whether the file or a folder above it is hidden. Many programs run or obey whatever lies in such folders. */
export const isHidden = (file: string): boolean => file.split(sep).some((name) => name.startsWith("."));

/** Whether the file, or the link, belongs to another ordinary user of this machine. */
export const isForeign = (file: string): boolean => {
  const owner = fs.lstatSync(file, { throwIfNoEntry: false })?.uid;
  return Boolean(process.getuid && owner) && owner !== process.getuid?.();
};

const RENAME_TIMEOUT_MS = 1_000;

/** On Windows, renaming fails for a moment while another process reads the file. */
export const renameOver = (from: string, to: string): void => {
  const since = performance.now();
  for (;;) {
    try {
      fs.renameSync(from, to);
      return;
    } catch (error) {
      const isBusy = /^(EPERM|EACCES|EBUSY)$/.test((error as NodeJS.ErrnoException).code ?? "");
      const mayPass = process.platform === "win32" && isBusy && performance.now() - since < RENAME_TIMEOUT_MS;
      if (!mayPass) throw error;
    }
  }
};

/** The file is a named pipe, a device or a directory, or too large to be what was expected. */
export class UnsuitableFile extends Error {}

/** Far more than any configuration file or certificate has. */
const MAX_FILE_BYTES = 16 * 2 ** 20;

/**
 * Reads a file that somebody else may have put there, for example with an unpacked wallet directory. A named pipe would
 * block the process for ever, and a device fill its memory.
 */
export const readRegularFile = (file: string, maxBytes = MAX_FILE_BYTES): Buffer => {
  const stats = fs.statSync(file);
  if (!stats.isFile()) throw new UnsuitableFile(`${file} is no regular file`);
  if (stats.size > maxBytes) throw new UnsuitableFile(`${file} is too large`);
  return fs.readFileSync(file);
};

const modeOf = (file: string): number | undefined => {
  const mode = fs.statSync(file, { throwIfNoEntry: false })?.mode;
  return mode === undefined ? undefined : mode & 0o777;
};

type TailCallback = (error: Error | null, tail?: Buffer) => void;

/** Calls back with the last `length` bytes of a file, or with all of a shorter one. */
export const readFileBackward = (file: string, length: number, done: TailCallback): void => {
  readTail(file, length).then(
    (tail) => done(null, tail),
    (error: Error) => done(error),
  );
};

const readTail = async (file: string, length: number): Promise<Buffer> => {
  const handle = await fs.promises.open(file, "r");
  try {
    const { size } = await handle.stat();
    const tail = Buffer.alloc(Math.min(size, length));
    const start = size - tail.length;
    let filled = 0;
    while (filled < tail.length) {
      const { bytesRead } = await handle.read(tail, filled, tail.length - filled, start + filled);
      // the file was truncated meanwhile: returns the bytes that were read
      if (bytesRead === 0) break;
      filled += bytesRead;
    }
    return tail.subarray(0, filled);
  } finally {
    await handle.close();
  }
};

/** Copies a file into a directory, and overwrites an earlier backup of the same name. */
export const makeFileBackup = (file: string, directory: string): true => {
  // callers show this text unchanged
  if (!fs.existsSync(file)) throw "File does not exists";
  if (!fs.existsSync(directory)) fs.mkdirSync(directory);
  fs.copyFileSync(file, join(directory, basename(file)));
  return true;
};
