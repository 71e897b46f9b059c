/*
 * Checks that the paged index keeps its records sorted, finds them by hash and leaves older
 * indexes alone. Fixed examples cover arrival order and ties, and random edits are compared with a
 * plain map. The last test compares page arrays by identity.
 */
import fc from "fast-check";
import { expect, it } from "vitest";
import { type ListDirection, TransactionIndex } from "./TransactionIndex.ts";

type Transaction = { txHash: string; height: number; timestamp: number };

/**
 * With the default timestamp, two records of equal height tie in age.
 */
const transaction = (txHash: string, height: number, timestamp = height): Transaction => ({
  txHash,
  height,
  timestamp,
});
const hashes = (index: TransactionIndex<Transaction>) => [...index].map(({ txHash }) => txHash);

it.each([
  ["desc", ["unmined", "tip", "middle", "first"]],
  ["asc", ["first", "middle", "tip", "unmined"]],
] satisfies [ListDirection, string[]][])("keeps the order %s, whatever arrives when", (direction, expected) => {
  // Height -1 sorts as infinitely high, so that record is the newest; its 999 would matter only
  // against another unmined one.
  const index = TransactionIndex.empty<Transaction>(direction)
    .with([transaction("middle", 50)])
    .with([transaction("unmined", -1, 999), transaction("first", 1)])
    .with([transaction("tip", 100)]);
  expect(hashes(index)).toEqual(expected);
});

it("keeps the transactions of one block in the order in which they came", () => {
  const block = ["a", "b", "c"].map((hash) => transaction(hash, 7));
  const index = TransactionIndex.empty<Transaction>().with(block);
  // The copy ties with the stored record and takes its place; removing and inserting it again
  // would give b, c, a.
  expect(hashes(index.with([{ ...block[0]! }]))).toEqual(["a", "b", "c"]);
});

it("gives the same order as a sorted list after any changes, and leaves every earlier index unchanged", () => {
  // Up to 401 distinct ids exceed one page of 256, so pages can split, and repeated ids replace or
  // move records.
  const change = fc.record({
    records: fc.array(
      fc.record({ id: fc.nat(400), height: fc.oneof(fc.constant(-1), fc.integer({ min: 1, max: 60 })) }),
      { maxLength: 200 },
    ),
    removed: fc.array(fc.nat(400), { maxLength: 20 }),
  });
  fc.assert(
    fc.property(fc.constantFrom<ListDirection>("desc", "asc"), fc.array(change, { maxLength: 12 }), (way, changes) => {
      let index = TransactionIndex.empty<Transaction>(way);
      const known = new Map<string, Transaction>();
      const earlier: [TransactionIndex<Transaction>, string[]][] = [];
      for (const { records, removed } of changes) {
        const added = records.map(({ id, height }) => transaction(`${id}`, height));
        index = index.with(added).without(removed.map(String));
        for (const record of added) known.set(record.txHash, record);
        for (const id of removed) known.delete(`${id}`);
        earlier.push([index, hashes(index)]);
      }
      const heights = [...index].map(({ height }) => (height > 0 ? height : Number.POSITIVE_INFINITY));
      // Subtraction would give NaN for two unmined records, hence the comparisons.
      expect(heights).toEqual([...heights].sort((a, b) => (a === b ? 0 : (a < b ? -1 : 1) * (way === "asc" ? 1 : -1))));
      expect(new Map([...index].map((record) => [record.txHash, record]))).toEqual(known);
      expect([...known.keys()].every((hash) => index.get(hash) === known.get(hash))).toBe(true);
      expect(index.size).toBe(known.size);
      for (const [old, then] of earlier) expect(hashes(old)).toEqual(then);
    }),
  );
});

it("shares the pages that a change does not touch", () => {
  const many = Array.from({ length: 5000 }, (_, i) => transaction(`${i}`, 5000 - i));
  const index = TransactionIndex.empty<Transaction>().with(many);
  const next = index.with([transaction("new", 6000)]);
  // The 5000 records fill 20 pages; the new one overfills the first, which splits into 128 and 129
  // records: two new arrays.
  expect(next.pages.filter((page) => !index.pages.includes(page)).length).toBeLessThan(3);
});
