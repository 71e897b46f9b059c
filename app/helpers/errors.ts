/**
 * The only module that reads errors. An error may be a text, an `Error`, a failed daemon call (a record with a
 * `toString`), another record, or a React element that explains it:
 *
 *     errorText(error)       for logs, notices and the store   "Error: no such wallet", "2 UNKNOWN: wallet is busy"
 *     errorMessage(error)    for a place on a screen           "no such wallet", "2 UNKNOWN: wallet is busy"
 *     plainMessage(error)    without the daemon's status       "no such wallet", "wallet is busy"
 *     errorContent(error)    the same as a React node, for errors that may be an element
 *     errorReport(error)     for the application's log: marks programming errors, omits secrets
 *     hasReason(error, "WRONG_PASSPHRASE")
 *
 * The daemons give their reasons only as text. To recognise another reason, add a row to `phrases`.
 */
import type { ReactElement, ReactNode } from "react";
import {
  CHANGE_NOT_MADE,
  DIFF_CONNECTION_ERROR,
  MISMATCH_ERROR,
  NO_ANSWER,
  OUTCOME_OPEN,
  POSITION_ERROR,
} from "#app/constants/messages.ts";

const phrases = {
  // phrases of any daemon
  /** the page itself cancelled the stream */
  CANCELLED: /Cancelled/,
  /** the user declined in the confirmation view */
  DECLINED: /User rejected confirmation/,
  DAEMON_GONE: /\b14 UNAVAILABLE\b/,
  /**
   * The call may have been carried out: the connection ended after it was sent. These are the texts of the gRPC library,
   * of `fetch` and of Chromium; a daemon that refuses a call can use the same status.
   */
  ANSWER_LOST: new RegExp(
    `${NO_ANSWER}|Connection dropped|ECONNRESET|ETIMEDOUT|Write failed|Received RST_STREAM|Call cancelled|DEADLINE_EXCEEDED|[Ff]ailed to fetch|fetch failed|net::ERR_(EMPTY_RESPONSE|CONNECTION_(RESET|CLOSED|ABORTED)|TIMED_OUT|NETWORK_CHANGED|HTTP2_)`,
  ),
  /** `runChange` found out that a change whose answer was lost was not made, or could not find out */
  CHANGE_NOT_MADE: new RegExp(CHANGE_NOT_MADE),
  OUTCOME_OPEN: new RegExp(OUTCOME_OPEN),
  NOT_FOUND: /item does not exist|NOT_FOUND/,

  // phrases of the wallet daemon
  WRONG_PASSPHRASE: /invalid passphrase/,
  WRONG_PUBLIC_PASSPHRASE: /invalid passphrase:: wallet\.Open/,
  WRONG_DISCOVERY_PASSPHRASE: /wallet\.Unlock: invalid passphrase/,
  WALLET_OPEN_ALREADY: /wallet already/,
  WALLET_SYNCED_ALREADY: /wallet is loaded/,
  NO_WALLET_DATABASE: /missing database file/,
  SYNC_STREAM_LOST: /Stream removed/,
  // matches only after the name of the daemon's error, which always comes first
  INSUFFICIENT_BALANCE: /.insufficient balance/s,
  TOO_MANY_UNUSED_ADDRESSES: /violates the unused address gap limit policy/,
  SEED_MISMATCH: new RegExp(MISMATCH_ERROR),

  // phrases of the full node; Electron and Node spell the first one differently
  TLS_HANDSHAKE: /alert[ _]handshake[ _]failure/i,
  NODE_RUNS_ALREADY: /resource temporarily unavailable/,
  OTHER_NETWORK: new RegExp(DIFF_CONNECTION_ERROR),
  CHAIN_CORRUPTED: /corrupted|checksum does not match/,

  // phrases of the Lightning daemon
  NODE_STARTING: /in the process of starting up/,
  PEER_CONNECTED_ALREADY: /already connected/,
  FOREIGN_BACKUP: /unable to unpack chan backup/,
  NO_CHANNEL_BACKUP: /ENOENT.*channel\.backup/,
  NODE_NOT_FOUND: /unable to find node/,

  // phrases of the exchange library
  ACTIVE_ORDERS: /cannot log out with active orders/,
  EXCHANGE_WALLET_EXISTS: /wallet already exists/,
} satisfies Record<string, RegExp>;

export type ErrorReason = keyof typeof phrases;

const isObject = (error: unknown): error is object => typeof error === "object" && error !== null;
const isElement = (error: unknown): error is ReactElement => isObject(error) && "$$typeof" in error;

/** Whether an error is a plain record, without a text of its own. */
export const isErrorRecord = (error: unknown): error is object =>
  isObject(error) && String(error) === "[object Object]";

/** The whole text; empty when there is no error. */
export const errorText = (error: unknown): string => {
  if (error === undefined || error === null) return "";
  if (isElement(error)) return errorText((error.props as { m?: string }).m ?? "an explanation");
  if (!isErrorRecord(error)) return String(error);
  try {
    return JSON.stringify(error);
  } catch {
    return `a record of ${Object.keys(error)}`;
  }
};

export const errorMessage = (error: unknown): string => {
  const message = isObject(error) && "message" in error && error.message;
  return typeof message === "string" && message ? message : errorText(error);
};

/** The gRPC library appends technical details to the error of a daemon that has exited. */
const CONNECTION_DETAILS = / Last error: .*Resolution note:.*$/s;

export const plainMessage = (error: unknown): string =>
  errorMessage(error)
    .replace(/^(Error|\d+ [A-Z_]+): /, "")
    .replace(CONNECTION_DETAILS, "");

export const errorContent = (error: unknown): ReactNode => (isElement(error) ? error : plainMessage(error));

/** The prefix in the log of errors that are bugs of this program. */
export const PROGRAMMING_ERROR = "PROGRAMMING ERROR";

/** The JavaScript engine's messages for such bugs: an error from another process keeps nothing but its message. */
const ENGINE_PHRASES =
  /^(\w*Error: )*(Cannot (read|set|access|convert|destructure|mix) |Maximum call stack|Invalid (time value|array length)|\S+ is not (a function|a constructor|defined|iterable))/;

/**
 * Not every TypeError is a bug: `fetch` throws one, too, when a request gets no answer. RangeErrors also report data
 * that ends early.
 */
export const isProgrammingError = (error: unknown): boolean => {
  if (!(error instanceof Error) || /\bfetch\b/.test(error.message)) return false;
  return error.name === "TypeError" || error.name === "ReferenceError" || ENGINE_PHRASES.test(error.message);
};

/** Marks an error whose text may repeat a passphrase or seed, so that no log shows it. */
export const hideErrorText = (error: unknown): void => {
  if (isObject(error)) Object.assign(error, { isSecret: true });
};

/**
 * Returns one line without folders: the page's URL contains a secret of this run. The error's text may be of any length, so
 * no expression may search the same part of it twice.
 */
const traceOf = ({ stack = "" }: Error): string =>
  stack.replace(/\n *at ([^\n]*)/g, (_, frame: string) => ` at ${frame.replace(/(?<![^\s(])[^\s(]*\//, "")}`);

/** `isTraced` adds the stack trace, which only an unexpected error needs. */
export const errorReport = (error: unknown, isTraced = isProgrammingError(error)): string => {
  if (isObject(error) && "isSecret" in error) return "[error text omitted]";
  const text = (isTraced && error instanceof Error && traceOf(error)) || errorText(error);
  return isProgrammingError(error) ? `${PROGRAMMING_ERROR}: ${text}` : text;
};

/** An error in the words of a server, which notices name. */
export const saidBy = (speaker: string, text: string): Error =>
  Object.assign(new Error(text), { name: `${speaker} says` });

/** The name of a system error, such as "ECONNREFUSED", or the status number of a failed daemon call. */
export const errorCode = (error: unknown): unknown => (isObject(error) && "code" in error ? error.code : undefined);

export const hasReason = (error: unknown, reason: ErrorReason): boolean => phrases[reason].test(errorText(error));

/** The index of the seed word that the wallet daemon rejects, counted from 0. */
export const rejectedSeedWord = (error: unknown): number | undefined => {
  const position = new RegExp(`${POSITION_ERROR} (\\d+)`).exec(errorText(error))?.[1];
  return position === undefined ? undefined : Number(position);
};
