/*
 * Tests the list helpers, the random one by counting its results.
 */
import { expect, it } from "vitest";
import { equalElements, shuffle } from "./arrays.ts";

// The third case is equal although the occurrences differ: only length and membership count.
it.each([
  [[], [], true],
  [["a", "b"], ["b", "a"], true],
  [["a", "a", "b"], ["a", "b", "b"], true],
  [["a"], ["a", "a"], false],
  [["a", "c"], ["a", "b"], false],
])("%j and %j have equal elements: %s", (a, b, equal) => {
  expect(equalElements(a, b)).toBe(equal);
});

it("shuffling produces every order equally often, and leaves the original list unchanged", () => {
  // Frozen, so shuffling in place would throw.
  const list = Object.freeze([1, 2, 3]);
  const counts = new Map<string, number>();
  for (let i = 0; i < 6000; i++) {
    const order = shuffle(list).join("");
    counts.set(order, (counts.get(order) ?? 0) + 1);
  }
  // Sorted, because a map keeps the order of insertion, which is random here.
  expect([...counts.keys()].sort()).toEqual(["123", "132", "213", "231", "312", "321"]);
  // each order is expected a thousand times; a biased shuffle is off by hundreds
  for (const count of counts.values()) expect(Math.abs(count - 1000)).toBeLessThan(200);
});
