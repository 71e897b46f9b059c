/**
 * The application's log, and the recent output of each started program.
 *
 * The main process logs everything through `log`; the pages log over a channel that leads here. A text for the log must
 * never contain a passphrase, seed, password or client key.
 */
import { createWriteStream, mkdirSync, readdirSync, rmSync } from "node:fs";
import path from "node:path";
import { getAppDataDirectory } from "#app/config/paths.ts";
import { MAX_LOG_LENGTH } from "#app/constants/quelmont.ts";
import { errorReport } from "#app/helpers/errors.ts";
import { isLink } from "#app/helpers/files.ts";
import { isProcessAlive } from "./isProcessAlive.ts";
import { escapeControls } from "./terminal.ts";

export type Logger = {
  log: (level: string, text: string) => void;
  /** Resolves when every line has been written to the file; later lines are dropped. */
  close: () => Promise<void>;
};

type Level = { tag: string; colour: number; isForFile: boolean };

const levels: Readonly<Record<string, Level>> = {
  error: { tag: "ERR", colour: 91, isForFile: true },
  warn: { tag: "WRN", colour: 35, isForFile: true },
  info: { tag: "INF", colour: 32, isForFile: true },
  verbose: { tag: "VBS", colour: 34, isForFile: false },
  debug: { tag: "DBG", colour: 34, isForFile: false },
  silly: { tag: "TRC", colour: 34, isForFile: false },
};
const unknownLevel: Level = { tag: "UNK", colour: 34, isForFile: false };

const digits = (value: number, count = 2) => String(value).padStart(count, "0");

const timestamp = (now: Date) => {
  const day = `${now.getFullYear()}-${digits(now.getMonth() + 1)}-${digits(now.getDate())}`;
  const time = `${digits(now.getHours())}:${digits(now.getMinutes())}:${digits(now.getSeconds())}`;
  return `${day} ${time}.${digits(now.getMilliseconds(), 3)}`;
};

const openLogger = (fileName: string, isDebug: boolean): Logger => {
  mkdirSync(path.dirname(fileName), { recursive: true });
  if (isLink(fileName)) rmSync(fileName);
  const file = createWriteStream(fileName, { flags: "w" });
  let isOpen = true;
  // A log that cannot be written must not end the application.
  file.on("error", (error) => {
    if (isOpen) console.error("Error writing log file:", error);
    isOpen = false;
  });
  return {
    log: (level, text) => {
      const { tag, colour, isForFile } = levels[level.toLowerCase()] ?? unknownLevel;
      const line = `${timestamp(new Date())} [${tag}] QLMT: ${escapeControls(text)}`;
      if (isForFile && isOpen) file.write(`${line}\n`);
      if (isDebug) process.stdout.write(`\x1b[${colour}m${line}\x1b[39m\n`);
    },
    close: () =>
      new Promise((resolve, reject) => {
        if (!isOpen) return resolve();
        isOpen = false;
        file.once("error", reject);
        file.end(resolve);
      }),
  };
};

let logger: Logger | undefined;
let logFileName: string | undefined;

/** The log's path: `quelmont.log`, or another file beside it for a second instance. */
export const getLogFileName = (): string => logFileName ?? path.join(getAppDataDirectory(), "quelmont.log");

const removeAbandonedLogs = (directory: string) => {
  for (const name of readdirSync(directory)) {
    const pid = /^quelmont-(\d+)\.log$/.exec(name)?.[1];
    if (pid && !isProcessAlive(Number(pid))) rmSync(path.join(directory, name), { force: true });
  }
};

/**
 * The process's only logger. The first call creates it: the instance that holds the single-instance lock clears and
 * writes `quelmont.log`, any other one writes a file named after its process id.
 */
export const createLogger = (isDebug = false, isPrimaryInstance = true): Logger => {
  if (!logger) {
    const directory = getAppDataDirectory();
    logFileName = path.join(directory, isPrimaryInstance ? "quelmont.log" : `quelmont-${process.pid}.log`);
    logger = openLogger(logFileName, isDebug);
    removeAbandonedLogs(directory);
  }
  return logger;
};

/** Writes one line to the application's log; does nothing before the logger exists. */
export const log = (level: string, text: string): void => logger?.log(level, text);

/** Logs what failed and why. A programming error is marked, and logged with its stack trace. */
export const logError = (what: string, error: unknown): void => log("error", `${what}: ${errorReport(error)}`);

/** A handler for `catch` that logs what failed and throws the error again. */
export const logAndThrow =
  (prefix: string) =>
  (error: unknown): never => {
    logError(prefix, error);
    throw error;
  };

// Output of the started programs

const empty: Buffer = Buffer.alloc(0);
const outputs = { vava: empty, vavidurid: empty, zerira: empty, trezord: empty, privacy: empty };

const lineFeed = 0x0a;

/**
 * Appends the chunk to the buffer. If the result is too long, removes whole lines from the front, at least as many
 * bytes as the chunk has; if no line can be removed, keeps only the last bytes.
 */
export const AddToLog = (stream: NodeJS.WritableStream, buffer: Buffer, chunk: Buffer, isEchoed: boolean): Buffer => {
  if (isEchoed) stream.write(chunk);
  if (buffer.length + chunk.length <= MAX_LOG_LENGTH) return Buffer.concat([buffer, chunk]);
  const cut = buffer.indexOf(lineFeed, chunk.length);
  if (cut >= 0) return Buffer.concat([buffer.subarray(cut + 1), chunk]);
  return Buffer.concat([buffer, chunk]).subarray(-MAX_LOG_LENGTH);
};

const adder =
  (program: keyof typeof outputs) =>
  (stream: NodeJS.WritableStream, chunk: Buffer, isDebug: boolean): void => {
    outputs[program] = AddToLog(stream, outputs[program], chunk, isDebug);
  };

export const AddToVavaLog = adder("vava");
export const AddToVaviduridLog = adder("vavidurid");
export const AddToZeriraLog = adder("zerira");
export const AddToTrezordLog = adder("trezord");

const privacyPatterns = ["Mixing output", "Completed CoinShuffle++ mix of output", "wallet.MixOutput", "AccountMixer"];

/**
 * Keeps the wallet daemon's output about mixing. It is not echoed, since the daemon's whole output is echoed already.
 */
export const AddToPrivacyLog = (stream: NodeJS.WritableStream, chunk: Buffer, _isDebug?: boolean): void => {
  const text = chunk.toString();
  if (privacyPatterns.some((pattern) => text.includes(pattern))) adder("privacy")(stream, chunk, false);
};

export const GetVavaLogs = (): Buffer => outputs.vava;
export const GetVaviduridLogs = (): Buffer => outputs.vavidurid;
export const GetZeriraLogs = (): Buffer => outputs.zerira;
export const getPrivacyLogs = (): string => outputs.privacy.toString();

export const cleanPrivacyLogs = (): Buffer => {
  outputs.privacy = empty;
  return outputs.privacy;
};

/** Clears the output that belongs to the closed wallet; the node's output is kept. */
export const ClearVaviduridLogs = (): void => {
  outputs.vavidurid = empty;
  outputs.zerira = empty;
  outputs.trezord = empty;
};

export const lastLogLine = (buffer: Buffer): string => {
  // A line break at the very end does not start another line.
  const start = buffer.length < 2 ? -1 : buffer.lastIndexOf(lineFeed, buffer.length - 2);
  return buffer
    .subarray(start + 1)
    .toString()
    .trim();
};

export const lastErrorLine = (buffer: Buffer): string => {
  const start = buffer.lastIndexOf("[ERR]");
  if (start < 0) return "";
  const end = buffer.indexOf(lineFeed, start);
  return buffer
    .subarray(start, end < 0 ? buffer.length : end)
    .toString()
    .trim();
};

export const lastPanicLine = (buffer: Buffer): string => {
  const panic = buffer.indexOf("panic");
  const start = panic < 0 ? buffer.indexOf("goroutine") : panic;
  return start < 0 ? "" : buffer.subarray(start).toString();
};

const longOperations = [
  "Reindexing to height",
  "Upgrading database to version 6",
  "Reindexing block information in the database",
  "Upgrading database to version 7",
  "Upgrading database to version 12",
  "Upgrading spend journal to version 3",
];

/** Whether the node reports an operation that takes long, of which the user should be told. */
export const CheckDaemonLogs = (text: string): boolean => longOperations.some((notice) => text.includes(notice));
