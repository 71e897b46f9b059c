/*
 * Checks `openCrossing` by joining two of its sides in one process. A function passed across must
 * become collectable once the receiver drops it, and a failed call must reach its caller as a
 * rejection. Posted messages travel through `setImmediate`, while the page's blocking calls go
 * straight to the bridge's `answer`.
 */
import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";
import { expect, it } from "vitest";
import { type Crossing, openCrossing } from "./crossing.ts";

// Must precede the new context: only contexts created after the flag is set have a global `gc`.
setFlagsFromString("--expose-gc");
const collect: () => void = runInNewContext("gc");

/** A page and its preload script in one process: each receives the other's messages a moment later. */
const connect = () => {
  const sides: { page?: Crossing; bridge?: Crossing } = {};
  // The side is looked up on delivery, so the bridge can be opened before the page exists.
  const later = (side: "page" | "bridge") => (packed: Uint8Array) =>
    void setImmediate(() => sides[side]?.receive(packed));
  sides.bridge = openCrossing(later("page"));
  sides.page = openCrossing(later("bridge"), (packed) => (sides.bridge as Crossing).answer(packed));
  return sides as { page: Crossing; bridge: Crossing };
};

it("releases a function once the other side has dropped it, however often it was passed", async () => {
  const { page, bridge } = connect();
  // The function is created in here so that only a weak reference to it reaches the test's own
  // scope.
  const give = () => {
    const work = () => "called";
    const copies = [1, 2].map(() => page.unpack(bridge.pack(work)) as () => unknown);
    // Both sides have now counted two passes, so a single release of 2 brings the bridge's count
    // to 0.
    expect([copies[0] === copies[1], copies[0]?.()]).toEqual([true, "called"]);
    return new WeakRef(work);
  };
  const given = give();
  // One round may not be enough: the page's copy has to be collected first, and only its release
  // message lets the bridge drop the original.
  for (let round = 0; round < 100 && given.deref(); round++) {
    // `deref` keeps its object alive until the end of the current turn of the event loop
    await new Promise((resolve) => setTimeout(resolve, 5));
    collect();
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
  expect(given.deref()).toBeUndefined();
});

it("rejects a call whose result can't be sent, and one whose function throws", async () => {
  const { page, bridge } = connect();
  const callback = bridge.unpack(page.pack((value: unknown) => value)) as (value: unknown) => Promise<unknown>;
  await expect(callback(5)).resolves.toBe(5);
  const [symbol, fault] = page.unpack(
    bridge.pack([
      async () => Symbol("x"),
      async () => {
        throw new RangeError("too far");
      },
    ]),
  ) as (() => Promise<unknown>)[];
  await expect(symbol?.()).rejects.toThrow("A symbol can't cross");
  await expect(fault?.()).rejects.toThrow("too far");
});
