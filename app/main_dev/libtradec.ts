/**
 * The exchange library's single entry point: JSON text in, JSON text out.
 *
 * A call may take seconds, so it runs on a separate thread. Calls are queued and run one at a time. Neither requests
 * nor replies are logged: they contain passwords and seeds.
 */
import { createRequire } from "node:module";
import path from "node:path";

type CallAlt = {
  async: (
    request: string,
    reply: Buffer,
    replySize: number,
    replyLength: Uint32Array,
    done: (error: Error | null, answer: number) => void,
  ) => void;
};

const replySize = 500_000;

/**
 * The path in QUELMONT_LIBTRADEC, or else the one in the application's folder. Never in the working directory: a file
 * that somebody else has put there would be loaded, too.
 */
export const getLibraryPath = (): string =>
  process.env.QUELMONT_LIBTRADEC || path.resolve(import.meta.dirname, "../../modules/dex/libtradec/libtradec.so");

let library: { callAlt: CallAlt; reply: Buffer } | undefined;

/** Loaded on demand: if the package for native calls or the library is missing, only the exchange is unavailable. */
export const loadKoffi = () => createRequire(import.meta.filename)("koffi") as typeof import("koffi");

const loadLibrary = () => {
  if (!library) {
    const koffi = loadKoffi();
    const callAlt = koffi
      .load(getLibraryPath())
      .func("CallAlt", "int", ["str", koffi.pointer("uint8_t"), "uint32_t", koffi.out(koffi.pointer("uint32_t"))]);
    library = { callAlt, reply: Buffer.alloc(replySize) };
  }
  return library;
};

const parseReply = (name: string, text: string): unknown => {
  if (!text) return null;
  try {
    return JSON.parse(text);
  } catch {
    // the parser's own message would quote the reply
    throw new SyntaxError(`The exchange library's reply to ${name} is not valid JSON`);
  }
};

/** The reply's `error` field, or the whole reply when it has none. */
const parseFailure = (text: string): string => {
  try {
    const { error } = JSON.parse(text);
    return error ? String(error) : text;
  } catch {
    return text;
  }
};

const callLibrary = async (name: string, request: string): Promise<unknown> => {
  const { callAlt, reply } = loadLibrary();
  const replyLength = new Uint32Array(1);
  const answer = await new Promise<number>((resolve, reject) => {
    callAlt.async(request, reply, replySize, replyLength, (error, result) => (error ? reject(error) : resolve(result)));
  });
  // A longer reply has been truncated by the library to the buffer's size.
  const written = reply.subarray(0, Math.min(replyLength[0], replySize));
  const text = written.toString().trim();
  written.fill(0);
  if (answer !== 0) throw new Error(parseFailure(text));
  return parseReply(name, text);
};

let lastCall: Promise<unknown> = Promise.resolve();
let runningCalls = 0;

/** Whether a call has not returned yet. */
export const isCallingDEX = (): boolean => runningCalls > 0;

/** Ends the process although a call hangs. Every usual way would first wait for the call's thread, for ever. */
export const exitDuringCall = (code: number): void => {
  if (process.platform !== "win32") loadKoffi().load(null).func("_exit", "void", ["int"])(code);
  process.kill(process.pid, "SIGKILL");
};

/** Calls one of the library's functions; rejects with the library's own error text. */
export const callDEX = (name: string, params: unknown): Promise<unknown> => {
  const request = JSON.stringify({ function: name, params });
  const call = lastCall.then(() => callLibrary(name, request));
  runningCalls += 1;
  lastCall = call
    .catch(() => {})
    .finally(() => {
      runningCalls -= 1;
    });
  return call;
};

/** The library returns a record whose `params` is the value. */
export const __pingDex = (value: unknown): Promise<unknown> => callDEX("__ping", value);
