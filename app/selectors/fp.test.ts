/*
 * Checks the selector builders and the list utilities with small records, above all where values
 * are missing or empty. Mocked selectors count their calls where the test is about what gets
 * evaluated: `or` and `and` must stop early, while an eager selector must run its inputs again
 * each time.
 */
import { expect, it, vi } from "vitest";
import {
  and,
  bool,
  compose,
  createSelectorEager,
  eq,
  get,
  keyBy,
  map,
  mapArray,
  not,
  or,
  reduce,
  some,
  uniq,
} from "./fp.ts";

type Texts = { first?: string; second?: string };
const first = (texts: Texts) => texts.first;
const second = (texts: Texts) => texts.second;

it("`or` returns the first set result and skips the remaining selectors", () => {
  const asked = vi.fn(second);
  expect(or(first, asked)({ first: "a", second: "b" })).toBe("a");
  expect(asked).not.toHaveBeenCalled();
  // The empty text is not "set", so `or` goes on to the second selector; with nothing set it
  // returns false, not the last result.
  expect(or(first, second)({ first: "", second: "b" })).toBe("b");
  expect(or(first, second)({ first: "" })).toBe(false);
});

it("`and` returns the first result if all are set", () => {
  expect(and(first, second)({ first: "a", second: "b" })).toBe("a");
  expect(and(first, second)({ first: "a" })).toBe(false);
  const asked = vi.fn(second);
  expect(and(first, asked)({ second: "b" })).toBe(false);
  expect(asked).not.toHaveBeenCalled();
});

it("`not` and `bool` treat undefined as false", () => {
  expect([not(first)({}), bool(first)({}), not(first)({ first: "a" })]).toEqual([true, false, false]);
});

it("an eager selector recalculates at every call", () => {
  const input = vi.fn(first);
  const list = createSelectorEager([input, second], (a, b) => [a, b]);
  const texts = { first: "a", second: "b" };
  expect(list(texts)).toEqual(["a", "b"]);
  expect(list(texts)).not.toBe(list(texts));
  // One call in the first expectation and two in the second make three, so nothing was cached.
  expect(input).toHaveBeenCalledTimes(3);
});

it("keys a list by a field, and keeps the later of two elements with the same key", () => {
  const list = [
    { host: "a", fee: 1 },
    { host: "b", fee: 2 },
    { host: "a", fee: 3 },
  ];
  expect(mapArray(list, "host")).toEqual({ a: list[2], b: list[1] });
  expect(keyBy("host")(list)).toEqual(mapArray(list, "host"));
  // Something with a length that is not an array counts as an empty list.
  expect(mapArray({ length: 1 } as unknown as typeof list, "host")).toEqual({});
});

it("treats a missing list as empty, and a missing step of a path as undefined", () => {
  expect([map(String)(undefined), reduce((a: number) => a + 1, 5)(null), some(Boolean)(undefined), uniq(null)]).toEqual(
    [[], 5, false, []],
  );
  expect(get(["a", 0, "b"])({ a: [{ b: 1 }] })).toBe(1);
  expect(get(["a", 0, "b"])({ a: null })).toBeUndefined();
  // NaN is not equal to itself under `===`, so `eq` has to treat it separately.
  expect(compose(eq(Number.NaN), get("a"))({ a: Number.NaN })).toBe(true);
});
