/*
 * Tests that a page which adds its handlers late still gets everything. An in-memory stream stands
 * in for the daemon call. Messages wait in it until the page subscribes, while an end or error
 * that has already happened is kept by the wrapper.
 */
import { PassThrough } from "node:stream";
import { setImmediate as nextTurn } from "node:timers/promises";
import { expect, it, vi } from "vitest";
import { eventually } from "#test/eventually.ts";
import { shimStreamedResponse } from "./streams.ts";

const startCall = () => {
  // Object mode passes "started" on as a string; without it, the handler would receive a Buffer.
  const call = Object.assign(new PassThrough({ objectMode: true }), { cancel: () => {} });
  return { call, stream: shimStreamedResponse(call) };
};

it("passes all earlier messages in order to a page that subscribes late", async () => {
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

it("also ends for a page that subscribes only to the end", async () => {
  const { call, stream } = startCall();
  // A stream ends only after its messages are read, so the "end" handler alone must start the
  // reading.
  call.end("unwanted");
  const end = vi.fn();
  stream.on("end", end);
  await eventually(() => expect(end).toHaveBeenCalledOnce());
});

it("passes an error also to a handler that is added later, once", async () => {
  const { call, stream } = startCall();
  call.emit("error", new Error("refused"));
  const error = vi.fn();
  stream.on("error", error);
  expect(error).not.toHaveBeenCalled();
  await eventually(() => expect(error).toHaveBeenCalledOnce());
  expect(String(error.mock.calls[0]![0])).toContain("refused");
  // The first delivery cleared the kept error, so adding the handler again delivers nothing.
  stream.on("error", error);
  await nextTurn();
  expect(error).toHaveBeenCalledOnce();
});
