/*
 * Checks the text getError gives for each kind of failure; the record without a toString of its
 * own comes out as JSON.
 */
import { expect, it } from "vitest";
import { getError } from "./getError.ts";

it.each([
  ["an error", new Error("no such wallet"), "no such wallet"],
  [
    "a failed daemon call",
    { code: 2, toString: (): string => "2 UNKNOWN: wallet is busy" },
    "2 UNKNOWN: wallet is busy",
  ],
  ["another record", { connected: false, error: "refused" }, '{"connected":false,"error":"refused"}'],
  ["nothing", "", undefined],
])("shows %s in words", (_, error, shown) => {
  expect(getError(error)).toBe(shown);
});
