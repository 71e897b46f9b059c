/*
 * Checks which failures reach the application log, and in what words. The fake bridge collects
 * each logged line as level and text in `lines`, which is emptied before each test. Errors arrive
 * through `runInBackground`, `logFailure` or a failed action, and all three end in `logError`.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { hideErrorText } from "#app/helpers/errors.ts";
import { configureStore, createPageHistory, WalletClosed } from "#app/store/index.ts";
import { eventually } from "#test/eventually.ts";
import { putBridge } from "#test/page/bridge.ts";
import { logFailure, runInBackground } from "./backgroundWork.ts";
import { logError } from "./errorLog.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

let lines: string[];
beforeEach(() => {
  lines = [];
  putBridge({ wallet: { log: (level, text) => lines.push(`${level} ${text}`) } });
});

const seedError = { toString: () => "2 UNKNOWN: aardvark is not valid at position 3" };
// Marks this very object, so its text, which quotes a word of the seed, is replaced in the log.
hideErrorText(seedError);

it.each([
  { error: "2 UNKNOWN: busy", line: /^error Failed in the background: 2 UNKNOWN: busy$/ },
  { error: new Error("busy"), line: /^error Failed in the background: Error: busy$/ },
  {
    error: new TypeError("x is not a function"),
    line: /^error Failed in the background: PROGRAMMING ERROR: TypeError: x is not a function at .*errorLog\.test/,
  },
  {
    // the form in which the bridge passes errors
    error: new Error("Cannot read properties of undefined (reading 'length')"),
    line: /: PROGRAMMING ERROR: Error: Cannot read/,
  },
  { error: new TypeError("Failed to fetch"), line: /background: TypeError: Failed to fetch$/ },
  { error: seedError, line: /background: \[error text omitted\]$/ },
])("logs what fails in the background: $error", async ({ error, line }) => {
  runInBackground(Promise.reject(error));
  // `runInBackground` returns nothing to await, hence the polling. Comparing the whole array also
  // shows that one failure gives one line.
  await eventually(() => expect(lines).toEqual([expect.stringMatching(line)]));
});

it("logs nothing about a closed wallet, and rejects for whoever awaited the work", async () => {
  runInBackground(Promise.reject(new WalletClosed()));
  await expect(logFailure(Promise.reject(new WalletClosed()))).rejects.toThrow(WalletClosed);
  expect(await logFailure(Promise.reject("busy"))).toBeUndefined();
  // The only line comes from "busy": both `WalletClosed` errors left none.
  expect(lines).toEqual(["error Failed: busy"]);
});

it("logs a failed action, and its error only once", async () => {
  // With `logError` as its third argument, the store reports failed actions under their type.
  const { dispatch } = configureStore({}, createPageHistory(), logError);
  // Has to be an object: repeats are recognized by identity, and a plain string would be logged
  // again each time.
  const error = { code: 2, toString: () => "2 UNKNOWN: busy" };
  dispatch({ type: "GETPEERINFO_FAILED", error });
  await logFailure(Promise.reject(error));
  expect(lines).toEqual(["error GETPEERINFO_FAILED: 2 UNKNOWN: busy"]);
});
