import { EventEmitter } from "node:events";
import { expect, it, vi } from "vitest";
import { eventually } from "#test/patience.ts";
import { shimStreamedResponse } from "./streams.ts";

it("tells a stream's end also to a handler that comes after it, once", async () => {
  const call = Object.assign(new EventEmitter(), { cancel: () => {} });
  const stream = shimStreamedResponse(call);
  call.emit("data", "lost");
  call.emit("error", new Error("refused"));
  const [data, error] = [vi.fn(), vi.fn()];
  stream.on("data", data);
  stream.on("error", error);
  expect(error).not.toHaveBeenCalled();
  await eventually(() => expect(error).toHaveBeenCalledOnce());
  expect(String(error.mock.calls[0]![0])).toContain("refused");
  stream.on("error", error);
  await new Promise(setImmediate);
  expect(error).toHaveBeenCalledOnce();
  expect(data).not.toHaveBeenCalled();
});
