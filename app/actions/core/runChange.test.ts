/*
 * Runs a change whose answer arrives, is refused, is lost or never comes, and checks both the
 * outcome and how often it was read. The `run` helper plays back a list of readings under fake
 * timers, so the pauses between attempts take no real time. The read counts pin down the limits of
 * `runChange`: three denials, fifteen attempts and one reading after a minute of silence.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Session, WalletClosed } from "#app/store/index.ts";
import { runChange } from "./runChange.ts";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const DROPPED = "14 UNAVAILABLE: Connection dropped";
const LOST = /it is not known whether this was done/;
const NOT_MADE = /before this was done/;

/** Each reading is a result, undefined for a change that was not made, or an error. The last one is repeated. */
const run = async (answer: Promise<string>, readings: (string | undefined | Error)[], session = new Session()) => {
  const read = vi.fn(async () => {
    // The last reading stays in the list, so it answers every later attempt. An empty list gives
    // undefined.
    const reading = readings.length > 1 ? readings.shift() : readings[0];
    if (reading instanceof Error) throw reading;
    return reading;
  });
  // The handler is attached before the clock moves, so a rejection during the advance is not
  // reported as unhandled. String leaves a rejected text as it is and turns a ChangeFailure into
  // its bare message.
  const outcome = runChange(session, () => answer, read).catch(String);
  // Long enough for the reading at 60,000 ms but not for a second one at 120,000 ms. The fourteen
  // pauses of 2000 ms between fifteen attempts, 28,000 ms in all, fit in too.
  await vi.advanceTimersByTimeAsync(70_000);
  return { outcome: await outcome, reads: read.mock.calls.length };
};

it.each([
  { what: "an answer", answer: Promise.resolve("done"), readings: [], outcome: "done", reads: 0 },
  { what: "a refusal", answer: () => "2 UNKNOWN: busy", readings: [], outcome: "2 UNKNOWN: busy", reads: 0 },
  {
    what: "a call that was never sent",
    // The status is the same as in DROPPED, so only the rest of the text shows that nothing can
    // have been done.
    answer: () => "14 UNAVAILABLE: No connection established. Last error: ECONNREFUSED",
    readings: [],
    outcome: /ECONNREFUSED/,
    reads: 0,
  },
  { what: "a lost answer", answer: () => DROPPED, readings: ["done"], outcome: "done", reads: 1 },
  {
    what: "a lost answer from a daemon that was still at work",
    answer: () => DROPPED,
    readings: [undefined, "done"],
    outcome: "done",
    reads: 2,
  },
  {
    what: "a lost answer from a daemon that starts again",
    // Failed readings use up attempts but don't count as denials.
    answer: () => DROPPED,
    readings: [new Error(DROPPED), new Error(DROPPED), "done"],
    outcome: "done",
    reads: 3,
  },
  { what: "a change that was not made", answer: () => DROPPED, readings: [undefined], outcome: NOT_MADE, reads: 3 },
  {
    what: "a daemon that never returns",
    answer: () => DROPPED,
    readings: [new Error(DROPPED)],
    outcome: LOST,
    reads: 15,
  },
  {
    what: "an answer that never arrives",
    answer: new Promise<string>(() => {}),
    readings: ["done"],
    outcome: "done",
    reads: 1,
  },
])("tells the outcome after $what", async ({ answer, readings, outcome, reads }) => {
  // The rejection is made only when its test runs. A rejected promise in the table would have no
  // handler while other tests run.
  const result = await run(typeof answer === "function" ? Promise.reject(answer()) : answer, readings);
  expect(result).toEqual({ outcome: expect.stringMatching(outcome), reads });
});

it("ends with the wallet", async () => {
  const session = new Session();
  const change = runChange(
    session,
    () => Promise.reject(DROPPED),
    async () => undefined,
  );
  const ended = expect(change).rejects.toThrow(WalletClosed);
  // The first reading at 0 ms finds nothing and a pause until 2000 ms follows, so the session ends
  // in the middle of that pause.
  await vi.advanceTimersByTimeAsync(1000);
  session.end();
  await ended;
});
