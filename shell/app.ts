/** How the application runs as a whole: its start, its folders, its single instance and its exit. */
import { EventEmitter } from "node:events";
import { existsSync, mkdirSync, readFileSync, readlinkSync, rmSync, symlinkSync } from "node:fs";
import { homedir, tmpdir } from "node:os";
import { join } from "node:path";
import type { App } from "electron";
import { preventable, shellState } from "./state.ts";
import { onLastClosed, ShellWindow } from "./window.ts";

const folders = new Map<string, string>();
let isReady = false;
/**
 * Path of the lock while this process holds it, otherwise undefined.
 */
let lock: string | undefined;
let hasGpu = true;
/**
 * True while `quit` closes the windows, so that closing the last one doesn't emit
 * `window-all-closed` or start a second quit.
 */
let isQuitting = false;

const configFolder = (): string => {
  if (process.platform === "darwin") return join(homedir(), "Library", "Application Support");
  return process.env.XDG_CONFIG_HOME || join(homedir(), ".config");
};

/** Distinguishes a process from a later one with the same id. */
const birthOf = (pid: number): string | undefined => {
  try {
    // Signal 0 only tests whether the process exists. Errors other than ESRCH, such as a missing
    // permission, don't prove that it is gone.
    process.kill(pid, 0);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === "ESRCH") return undefined;
  }
  try {
    // The program's name in parentheses may contain spaces, so everything up to the last `) ` is
    // cut off. The rest begins with field 3, which makes index 19 field 22: the start time.
    return readFileSync(`/proc/${pid}/stat`, "utf8")
      .replace(/^.*\) /s, "")
      .split(" ")[19];
  } catch {
    // Without `/proc`, as on macOS, each living process gets this same value, and the id alone
    // decides.
    return "unknown";
  }
};

/** Takes the lock of this data folder: a symbolic link that names its owner, created atomically. */
const takeLock = (): boolean => {
  const folder = app.getPath("userData");
  mkdirSync(folder, { recursive: true });
  const path = join(folder, "instance.lock");
  const own = `${process.pid}-${birthOf(process.pid)}`;
  for (let attempt = 0; attempt < 5; attempt++) {
    try {
      // Fails with EEXIST if the link is already there, so of several processes starting together
      // only one creates it.
      symlinkSync(own, path);
      lock = path;
      return true;
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== "EEXIST") throw error;
    }
    try {
      const [pid, birth] = readlinkSync(path).split("-");
      // A dead owner's birth is undefined and a reused id has another start time. Neither equals
      // the text in the link, so the lock is stale: it is removed and the next attempt tries to
      // take it.
      if (birthOf(Number(pid)) === birth) return false;
      rmSync(path, { force: true });
    } catch {
      // the other instance has just released the lock: try again
    }
  }
  // After five attempts the lock counts as taken by another instance.
  return false;
};

const releaseLock = (): void => {
  if (lock) rmSync(lock, { force: true });
  lock = undefined;
};
// Listeners of `exit` can't wait for anything asynchronous, hence the synchronous removal.
process.on("exit", releaseLock);

type Used =
  | "getPath"
  | "setPath"
  | "getAppPath"
  | "getName"
  | "getVersion"
  | "getLocale"
  | "getSystemLocale"
  | "isReady"
  | "whenReady"
  | "quit"
  | "exit"
  | "requestSingleInstanceLock"
  | "releaseSingleInstanceLock"
  | "hasSingleInstanceLock"
  | "disableHardwareAcceleration"
  | "isPackaged";

/**
 * `app` is this same object with more members, so what is emitted here reaches listeners added
 * with `app.on`.
 */
const events = new EventEmitter();
const locale = (): string => Intl.DateTimeFormat().resolvedOptions().locale;

/** Ends Chromium and then this process. Chromium would also exit by itself, but a moment later. */
const end = async (code: number): Promise<never> => {
  events.emit("quit", {}, code);
  // Waits at most two seconds, so a browser that hangs can't keep this process alive.
  await Promise.race([shellState().browser.end(), new Promise((resolve) => setTimeout(resolve, 2000))]);
  process.exit(code);
};

export const app: Pick<App, Used> & EventEmitter = Object.assign(events, {
  isPackaged: false,
  getAppPath: () => shellState().folder,
  getName: () => shellState().name,
  getVersion: () => shellState().version,
  getLocale: locale,
  getSystemLocale: locale,
  setPath: (name: string, path: string) => {
    if (!existsSync(path)) throw new Error("Failed to set path");
    folders.set(name, path);
  },
  getPath: (name: string) => {
    const usual: Record<string, string> = {
      home: homedir(),
      temp: tmpdir(),
      appData: configFolder(),
      userData: join(configFolder(), shellState().name),
    };
    // A folder set with `setPath` takes precedence over the usual one.
    const path = folders.get(name) ?? usual[name];
    if (!path) throw new Error(`Failed to get '${name}' path`);
    return path;
  },
  isReady: () => isReady,
  whenReady: () => (isReady ? Promise.resolve() : new Promise<void>((keep) => events.once("ready", () => keep()))),
  // Listeners can stop this at `before-quit` or `will-quit`, and so does a window that is still
  // open after the closing loop. Only then does `exit` run.
  quit: () => {
    const event = preventable();
    events.emit("before-quit", event);
    if (event.defaultPrevented) return;
    isQuitting = true;
    for (const window of ShellWindow.getAllWindows()) window.close();
    isQuitting = false;
    if (ShellWindow.getAllWindows().length > 0) return;
    const last = preventable();
    events.emit("will-quit", last);
    if (!last.defaultPrevented) app.exit(0);
  },
  exit: (code = 0) => {
    // `process.exit` doesn't return, so before readiness neither the `quit` event nor the
    // browser's end is involved.
    if (!isReady) process.exit(code);
    end(code);
  },
  requestSingleInstanceLock: () => lock !== undefined || takeLock(),
  releaseSingleInstanceLock: releaseLock,
  hasSingleInstanceLock: () => lock !== undefined,
  disableHardwareAcceleration: () => {
    if (isReady) throw new Error("disableHardwareAcceleration() can only be called before app is ready");
    hasGpu = false;
  },
});

export const usesGpu = (): boolean => hasGpu;

export const becomeReady = (): void => {
  // Set before the event, so that listeners already see `isReady()` as true.
  isReady = true;
  events.emit("ready", {}, {});
};

/** Like Electron: without a listener, closing the last window quits the application. */
onLastClosed(() => {
  // `emit` returns false when nobody listens, and only then does the application quit by itself.
  if (!isQuitting && !events.emit("window-all-closed")) app.quit();
});
