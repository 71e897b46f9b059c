/*
 * Drives the fetch machine with hand-sent events and no real request: a mock or the machine's own
 * empty action stands in for `load`.
 */
import { expect, it, vi } from "vitest";
import { createActor } from "xstate";
import { type FetchEvent, fetchMachine } from "./fetchMachine.ts";

// A state ignores an event it has no transition for. FETCH, RESOLVE, FETCH passes loading, success
// and loading, so `load` runs twice, while FETCH after REJECT stays in failure, which only RETRY
// leaves.
it.each<{ events: FetchEvent["type"][]; state: string; loads: number }>([
  { events: ["RESOLVE"], state: "success", loads: 0 },
  { events: ["RETRY"], state: "idle", loads: 0 },
  { events: ["RESOLVE", "RETRY"], state: "success", loads: 0 },
  { events: ["FETCH", "RESOLVE", "FETCH"], state: "loading", loads: 2 },
  { events: ["REJECT", "FETCH"], state: "failure", loads: 0 },
  { events: ["REJECT", "RETRY", "RESOLVE"], state: "success", loads: 1 },
])("$events lead to the state $state", ({ events, state, loads }) => {
  const load = vi.fn();
  const actor = createActor(fetchMachine.provide({ actions: { load } })).start();
  for (const type of events) actor.send({ type });
  expect(actor.getSnapshot().value).toBe(state);
  expect(load).toHaveBeenCalledTimes(loads);
  actor.stop();
});

it("keeps the last failure until a load succeeds", () => {
  const actor = createActor(fetchMachine).start();
  const after = (event: FetchEvent) => {
    actor.send(event);
    return actor.getSnapshot().context.error;
  };
  expect(after({ type: "REJECT", error: "first" })).toBe("first");
  expect(after({ type: "RETRY" })).toBe("first");
  // A REJECT without an error still overwrites the stored one, so the earlier text doesn't outlive
  // the new failure.
  expect(after({ type: "REJECT" })).toBeUndefined();
  after({ type: "RETRY" });
  expect(after({ type: "RESOLVE" })).toBe("");
  actor.stop();
});
