/*
 * Checks that a page which attaches its handlers late loses neither the messages nor the ending of
 * a call. A `PassThrough` in object mode plays the call: it buffers what is written until the
 * wrapper starts to read.
 */
import { PassThrough } from "node:stream";
import { setImmediate as nextTurn } from "node:timers/promises";
import { expect, it, vi } from "vitest";
import { eventually } from "#test/eventually.ts";
import { shimStreamedResponse } from "./streams.ts";

const startCall = () => {
  const call = Object.assign(new PassThrough({ objectMode: true }), { cancel: () => {} });
  return { call, stream: shimStreamedResponse(call) };
};

it("tells a page that listens late all that was said before, in order", async () => {
  const { call, stream } = startCall();
  call.write("started");
  call.end("synced");
  await nextTurn();
  const heard: unknown[] = [];
  stream.on("data", (message) => heard.push(message));
  await nextTurn();
  stream.on("end", () => heard.push("end"));
  await eventually(() => expect(heard).toEqual(["started", "synced", "end"]));
});

it("ends for a page that wants no messages", async () => {
  const { call, stream } = startCall();
  call.end("unwanted");
  const end = vi.fn();
  // This handler alone must start the reading: while its message is unread, the `PassThrough` does
  // not end.
  stream.on("end", end);
  await eventually(() => expect(end).toHaveBeenCalledOnce());
});

it("tells a refusal also to a handler that comes after it, once", async () => {
  const { call, stream } = startCall();
  call.emit("error", new Error("refused"));
  const error = vi.fn();
  stream.on("error", error);
  expect(error).not.toHaveBeenCalled();
  await eventually(() => expect(error).toHaveBeenCalledOnce());
  expect(String(error.mock.calls[0]![0])).toContain("refused");
  // The first delivery has cleared the kept ending, so a handler that is set again gets nothing.
  stream.on("error", error);
  await nextTurn();
  expect(error).toHaveBeenCalledOnce();
});
