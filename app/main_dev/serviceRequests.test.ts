/*
 * Runs `fetchExternal` against fake sessions, so no request leaves the machine. The cases cover
 * the options passed on, the refused addresses, and the limits on an answer's length and time.
 */
import type { Session } from "electron";
import { expect, it, vi } from "vitest";
import { serviceEndpoints } from "#app/constants/endpoints.ts";
import { fetchExternal } from "./serviceRequests.ts";

const { CIVARA_URL_MAINNET, RELEASES_URL } = serviceEndpoints();

it("fetches for the bridge with any status, but neither files nor from the exchange", async () => {
  const fetch = vi.fn(async () => new Response("not here", { status: 404 }));
  const session = { fetch } as Pick<Session, "fetch">;
  expect(await fetchExternal(session, { url: "https://vsp.example/x", method: "POST", body: "{}" })).toEqual({
    status: 404,
    body: "not here",
  });
  expect(fetch).toHaveBeenCalledWith("https://vsp.example/x", {
    method: "POST",
    body: "{}",
    credentials: "omit",
    redirect: "error",
    signal: expect.any(AbortSignal),
  });
  // `new URL` expands the short form `127.1` before the host is compared, so this spelling of the
  // exchange's address is refused as well.
  for (const url of ["file:///app/secret", "http://127.1:5760/api/login"])
    await expect(fetchExternal(session, { url })).rejects.toThrow("Unsupported external URL");
});

it("ends an answer that never ends", async () => {
  const cancel = vi.fn();
  // Each pull adds 1 MiB. The limit for this address is 4 MiB, so the fifth part makes the
  // transform throw, which also cancels the source.
  const endless = new ReadableStream({ pull: (answer) => answer.enqueue(new Uint8Array(2 ** 20)), cancel });
  const session = { fetch: async () => new Response(endless) } as Pick<Session, "fetch">;
  await expect(fetchExternal(session, { url: "https://vsp.example/x" })).rejects.toThrow("The answer is too long");
  expect(cancel).toHaveBeenCalled();
});

it("reads a long list of votes, which no other service has", async () => {
  // 20 MiB lies between the two limits: below the 32 of the proposal server and above the 4 of the
  // other services.
  const length = 20 * 2 ** 20;
  const session = { fetch: async () => new Response(new Uint8Array(length)) } as Pick<Session, "fetch">;
  const votes = await fetchExternal(session, { url: `${CIVARA_URL_MAINNET}/ticketvote/v1/results` });
  expect(votes.body).toHaveLength(length);
  await expect(fetchExternal(session, { url: RELEASES_URL })).rejects.toThrow("The answer is too long");
});

it("gives up on a service that never answers", async () => {
  const timeout = new AbortController();
  // Replaces the limit of two minutes by a signal that the test can abort itself.
  vi.spyOn(AbortSignal, "timeout").mockReturnValue(timeout.signal);
  const fetch = (_url: unknown, { signal }: RequestInit = {}) =>
    new Promise((_answer, refuse) => signal?.addEventListener("abort", () => refuse(signal.reason)));
  const answer = fetchExternal({ fetch } as Pick<Session, "fetch">, { url: "https://vsp.example/x" });
  // `fetchExternal` reaches the fake fetch without awaiting anything, so the listener is already
  // in place. Aborted earlier, the signal would not fire again and the request would hang.
  timeout.abort(new Error("too late"));
  await expect(answer).rejects.toThrow("too late");
});
