/*
 * Passes each kind of error through the functions that read it: `Error` objects, texts, daemon
 * errors, plain records, looped records, React elements and nothing at all. One table compares the
 * whole text with its shorter forms, and another checks which reasons are found in a text. The
 * reports for the log are tested for what they leave out and for very long input.
 */
import { createElement } from "react";
import { expect, it } from "vitest";
import {
  type ErrorReason,
  errorContent,
  errorMessage,
  errorReport,
  errorText,
  hasReason,
  plainMessage,
} from "./errors.ts";

/**
 * It has no `message`, so `errorMessage` falls back on its `toString`.
 */
const daemonError = { code: 2, toString: (): string => "2 UNKNOWN: wallet is busy" };
const unreachable =
  "14 UNAVAILABLE: No connection established. Last error: Error: connect ECONNREFUSED 127.0.0.1:1. Resolution note: ";
/**
 * `JSON.stringify` throws on a record that contains itself; the text then names only its keys.
 */
const looped: { self?: unknown } = {};
looped.self = looped;

// A row states only what differs: `message` defaults to `text`, and `plain` to `message`.
it.each([
  { error: new TypeError("no wallet"), text: "TypeError: no wallet", message: "no wallet", plain: "no wallet" },
  { error: new Error(""), text: "Error", message: "Error", plain: "Error" },
  { error: "2 UNKNOWN: busy", text: "2 UNKNOWN: busy", message: "2 UNKNOWN: busy", plain: "busy" },
  { error: daemonError, text: String(daemonError), message: String(daemonError), plain: "wallet is busy" },
  { error: unreachable, text: unreachable, plain: "No connection established." },
  { error: { code: 5, message: "gone" }, text: '{"code":5,"message":"gone"}', message: "gone", plain: "gone" },
  { error: { connected: false }, text: '{"connected":false}', message: '{"connected":false}' },
  { error: looped, text: "a record of self" },
  { error: undefined, text: "", message: "", plain: "" },
])("reads the text of $text", ({ error, text, message = text, plain = message }) => {
  expect([errorText(error), errorMessage(error), plainMessage(error)]).toEqual([text, message, plain]);
  expect(errorContent(error)).toBe(plain);
});

it("reports the source of a programming error, without the folders", () => {
  const error = new TypeError("no wallet at /home");
  // The message's own "at /home" follows no line break, so it stays; only the frames lose their
  // folders, with or without parentheses.
  error.stack = `${error}\n    at open (http://page1.localhost:1/secret/app.js:6:4)\n    at async http://a/secret/b.js:1:2`;
  expect(errorReport(error)).toBe(
    "PROGRAMMING ERROR: TypeError: no wallet at /home at open (app.js:6:4) at async b.js:1:2",
  );
});

// the wallet page could otherwise keep the main process busy for minutes, with a path that is in the error's text
it.each(["\n", "a"])("reports an error that repeats %j very often", (text) => {
  // One long word would take quadratic time if the search for a folder could start at each of its
  // characters, instead of only at its beginning.
  const path = `a is not defined\n at ${text.repeat(500_000)} x`;
  expect(errorReport(new Error(path), true)).toContain("a is not defined");
});

it("shows a React element as it is, and logs its text", () => {
  const element = createElement("p", { m: "Use another curve" } as object);
  expect(errorContent(element)).toBe(element);
  expect(errorText(element)).toBe("Use another curve");
});

// List a row's reasons in the order of `asked`, since the filter keeps that order. The general
// WRONG_PASSPHRASE matches along with either specific one. The balance phrase needs a character
// before it, so a text that starts with it gives no reason.
it.each<[string, ErrorReason[]]>([
  ["3 INVALID_ARGUMENT: invalid passphrase:: wallet.Open", ["WRONG_PASSPHRASE", "WRONG_PUBLIC_PASSPHRASE"]],
  ["2 UNKNOWN: wallet.Unlock: invalid passphrase", ["WRONG_PASSPHRASE", "WRONG_DISCOVERY_PASSPHRASE"]],
  ["9 FAILED_PRECONDITION: insufficient balance", ["INSUFFICIENT_BALANCE"]],
  ["insufficient balance, says the user's own text", []],
  ["tlsv1: sslv3 alert handshake failure", ["TLS_HANDSHAKE"]],
  ["error:0A000410:SSL routines:ssl3_read_bytes:ssl/tls alert handshake failure", ["TLS_HANDSHAKE"]],
  ["14 UNAVAILABLE: No connection established", ["DAEMON_GONE"]],
])("finds the reasons in: %s", (text, reasons) => {
  const asked: ErrorReason[] = [
    "WRONG_PASSPHRASE",
    "WRONG_PUBLIC_PASSPHRASE",
    "WRONG_DISCOVERY_PASSPHRASE",
    "INSUFFICIENT_BALANCE",
    "TLS_HANDSHAKE",
    "DAEMON_GONE",
  ];
  for (const error of [text, { toString: () => text }]) {
    expect(asked.filter((reason) => hasReason(error, reason))).toEqual(reasons);
  }
});
