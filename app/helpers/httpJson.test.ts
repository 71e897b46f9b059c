/*
 * Runs `getJSON` and `postJSON` against a real HTTP server on the loopback interface, so the
 * checks cover what is actually sent. The server takes the status from the path and answers with a
 * JSON copy of the request, so `data` shows a test what arrived. The tests share `server` and
 * `base`, which are set before the first of them runs.
 */
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import * as v from "valibot";
import { afterAll, beforeAll, expect, it } from "vitest";
import { getJSON, postJSON } from "./httpJson.ts";

/** The form in which the server repeats the request. */
const repeated = v.object({ method: v.string(), headers: v.record(v.string(), v.string()), body: v.string() });

let server: Server;
let base: string;

/** Answers with the status in the path, and records the requests. */
beforeAll(async () => {
  server = createServer(async (request, response) => {
    const chunks = await request.toArray();
    const { method, headers } = request;
    response.statusCode = Number(request.url?.slice(1));
    // A 204 answer has no body. `postJSON` rejects it by its status, before it would parse
    // anything.
    if (response.statusCode === 204) return response.end();
    response.end(JSON.stringify({ method, headers, body: Buffer.concat(chunks).toString() }));
  });
  // Port 0 lets the system choose a free port, which `address()` can tell only once the server is
  // listening.
  await new Promise<void>((listening) => server.listen(0, "127.0.0.1", listening));
  base = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});

afterAll(() => server.close());

it("returns the answer with its parsed body", async () => {
  // Node gives header names in lower case, hence "x-signature" in the answer.
  const answer = await getJSON(`${base}/200`, repeated, { headers: { "X-Signature": "s" } });
  expect(answer.status).toBe(200);
  expect(answer.data).toMatchObject({ method: "GET", headers: { "x-signature": "s" } });
});

it("posts JSON with the caller's headers, but always with the content type for JSON", async () => {
  const headers = { "Content-Type": "text/plain", "X-Signature": "s" };
  const { data } = await postJSON(`${base}/200`, { token: "é" }, repeated, { headers });
  expect(data).toMatchObject({
    method: "POST",
    headers: { "content-type": "application/json", "x-signature": "s" },
    body: '{"token":"é"}',
  });
});

// 201 and 204 are successes for `fetch` (`response.ok` is true), but only 200 is accepted here.
it.each([404, 204, 201])("status %i is an error that names the status and the address", async (status) => {
  const url = `${base}/${status}`;
  await expect(postJSON(url, {}, repeated)).rejects.toMatchObject({
    message: `error status ${status} when fetching '${url}'`,
    origURL: url,
    response: { status },
  });
});

it("rejects an answer of another form, and names the address and the field", async () => {
  const url = `${base}/200`;
  await expect(getJSON(url, v.object({ headers: v.array(v.string()) }))).rejects.toThrow(
    `Unexpected answer from '${url}': headers: Invalid type: Expected Array but received Object`,
  );
});
