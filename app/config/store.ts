/**
 * A JSON settings file that several processes read and write. Every read returns the current content; every change is
 * made under a lock, based on the current content, and replaces the file atomically.
 */
import * as fs from "node:fs";
import { dirname } from "node:path";
import { isLink, readRegularFile, replaceFile, UnsuitableFile } from "#app/helpers/files.ts";

export type ConfigStore<T extends object> = {
  /** True also for a key that holds null. */
  has(key: keyof T): boolean;
  get<K extends keyof T>(key: K, fallback: T[K]): T[K];
  get<K extends keyof T>(key: K): T[K] | undefined;
  set<K extends keyof T>(key: K, value: T[K]): void;
  delete(key: keyof T): void;
  /** Returns the file's whole content. */
  readonly values: Partial<T>;
  /** Makes several changes at once. */
  update(change: (values: Partial<T>) => void): void;
};

type Options = {
  /** A value that is not valid for its key counts as missing. */
  isValid?: (key: string, value: unknown) => boolean;
  /**
   * What the first change does with a broken file: rename it, or throw. Such a file may come from somebody else: a link in its
   * place is broken, too, since the next change would copy what it leads to.
   */
  moveBrokenAside?: boolean;
  maxBytes?: number;
};

export const openConfigStore = <T extends object>(
  file: string,
  { isValid = () => true, moveBrokenAside, maxBytes }: Options = {},
): ConfigStore<T> => {
  const readFile = () => {
    if (moveBrokenAside && isLink(file)) throw new UnsuitableFile(`${file} is a link`);
    return readConfig(file, maxBytes);
  };

  const read = (): Partial<T> => {
    try {
      const values = Object.entries(readFile());
      return Object.fromEntries(values.filter(([key, value]) => isValid(key, value))) as Partial<T>;
    } catch (error) {
      if (isMissing(error) || (moveBrokenAside && isBroken(error))) return {};
      throw error;
    }
  };

  const update = (change: (values: Partial<T>) => void) => {
    fs.mkdirSync(dirname(file), { recursive: true });
    withLock(`${file}.lock`, () => {
      if (moveBrokenAside) keepIfBroken(file, readFile);
      const values = read();
      change(values);
      // the file contains passwords
      replaceFile(file, `${JSON.stringify(values, null, 2)}\n`, 0o600);
    });
  };

  return {
    has: (key) => Object.hasOwn(read(), key),
    get: <K extends keyof T>(key: K, fallback?: T[K]) => {
      const values = read();
      return (Object.hasOwn(values, key) ? values[key] : fallback) as T[K];
    },
    set: (key, value) =>
      update((values) => {
        values[key] = value;
      }),
    delete: (key) =>
      update((values) => {
        delete values[key];
      }),
    get values() {
      return read();
    },
    update,
  };
};

/** Throws a SyntaxError for anything but one JSON object. */
export const readConfig = (file: string, maxBytes?: number): object => {
  const values: unknown = JSON.parse(readRegularFile(file, maxBytes).toString());
  if (typeof values === "object" && values !== null && !Array.isArray(values)) return values;
  throw new SyntaxError("The file holds no JSON object");
};

/** Whether the file can be opened, but is no configuration file. */
export const isBroken = (error: unknown): error is Error =>
  error instanceof SyntaxError || error instanceof UnsuitableFile;

const isMissing = (error: unknown): boolean => (error as NodeJS.ErrnoException).code === "ENOENT";

const keepIfBroken = (file: string, readFile: () => unknown): void => {
  try {
    readFile();
  } catch (error) {
    if (!isBroken(error)) return;
    const aside = `${file}.broken-${Date.now()}`;
    fs.renameSync(file, aside);
    console.error(`${file} is broken (${error.message}), kept as ${aside}`);
  }
};

/**
 * The age at which a lock expires. A change takes a few milliseconds, but a busy system can stop its process for seconds; an
 * older lock belongs to a killed one.
 */
const LOCK_LIFE_MS = 5_000;

const isAbandoned = (lock: string): boolean => {
  const made = fs.lstatSync(lock, { throwIfNoEntry: false })?.mtimeMs;
  // the system's clock may have been set back meanwhile
  return made !== undefined && Math.abs(Date.now() - made) > LOCK_LIFE_MS;
};

const withLock = (lock: string, work: () => void): void => {
  // a busy loop, because the bridge's thread must not sleep
  while (!tryLock(lock)) {
    if (isAbandoned(lock)) removeAbandoned(lock);
  }
  try {
    work();
  } finally {
    fs.rmSync(lock, { force: true });
  }
};

/** Checks again under a lock of its own: another process may have replaced the abandoned lock meanwhile. */
const removeAbandoned = (lock: string): void =>
  withLock(`${lock}.lock`, () => {
    if (isAbandoned(lock)) fs.rmSync(lock, { force: true });
  });

const tryLock = (lock: string): boolean => {
  try {
    fs.closeSync(fs.openSync(lock, "wx"));
    return true;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === "EEXIST") return false;
    throw error;
  }
};
