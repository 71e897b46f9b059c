/*
 * Reads 1700 simulated tickets, 17 to a block, and checks that none is skipped or repeated at the
 * edges of the batches.
 */
import { expect, it, vi } from "vitest";
import { openFakeWallet } from "#test/page/fakeWallet.ts";
import { eachMinedTicket } from "./minedTickets.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

it("reads each ticket once, in batches that end with a block", async () => {
  const heights = Array.from({ length: 1700 }, (_, i) => 1 + Math.floor(i / 17));
  const batches: number[] = [];
  const { store } = openFakeWallet({
    getTickets: async (_service, from, to, count = 0) => {
      const inRange = heights.filter((height) => height >= from && height <= to);
      // Extends a batch to the end of its block: the 100th ticket lies in block 6, so the first
      // batch holds 6 × 17 = 102 and the next starts at block 7.
      const last = inRange[count - 1] ?? to;
      const batch = inRange.filter((height) => height <= last);
      batches.push(batch.length);
      return batch.map((height) => ({ block: { height } })) as never;
    },
  });
  const read: unknown[] = [];
  await store.dispatch(eachMinedTicket(({ block }) => read.push(block?.height)));
  expect(read).toEqual(heights);
  expect(Math.max(...batches)).toBeLessThan(120);
});
