/*
 * Exercises the node connection against a real HTTPS server on the loopback interface, whose
 * replies come from the `answer` mock. The connection under test is a single one kept in the
 * module, so it is dropped after each test. Tests that would wait through many retries fake
 * `setTimeout` alone, which leaves the network and `setImmediate` running.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { createServer } from "node:https";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, afterEach, expect, it, vi } from "vitest";
import { selfSigned } from "#simnet/daemon/certificates.ts";
import {
  connectRpcDaemon,
  dropConnectionTo,
  dropVAVASocket,
  getBlockChainInfo,
  getDaemonInfo,
  getVavaRpcCredentials,
} from "./nodeConnection.ts";

type Reply = { status?: number; body: unknown };

const directory = mkdtempSync(path.join(tmpdir(), "quelmont-node-"));
const { certificate, key } = await selfSigned("a node");
const rpc_cert = path.join(directory, "rpc.cert");
writeFileSync(rpc_cert, certificate);

const answer = vi.fn<(call: { method: string }) => Reply>();
/**
 * The client offers only secp521r1, which is the same curve as P-521; with another one the
 * handshake fails.
 */
const server = createServer({ cert: certificate, key, ecdhCurve: "P-521" }, async (request, response) => {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk);
  // Wrong credentials get a 401 before `answer` is asked, so the mock sees authorised calls only.
  const isKnown = request.headers.authorization === `Basic ${btoa("user:pass")}`;
  const call = JSON.parse(Buffer.concat(chunks).toString());
  const { status = 200, body } = isKnown ? answer(call) : { status: 401, body: "" };
  response.writeHead(status).end(typeof body === "string" ? body : JSON.stringify(body));
});
// Port 0 lets the system choose a free port, which is known only once the server listens.
await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
const rpc_port = String((server.address() as AddressInfo).port);
const node = { rpc_user: "user", rpc_pass: "pass", rpc_cert, rpc_host: "127.0.0.1", rpc_port };

afterEach(() => {
  vi.useRealTimers();
  dropVAVASocket();
});
afterAll(() => {
  server.close();
  rmSync(directory, { recursive: true });
});

/** Skips the delays between retries, while the network runs in real time. */
const hurry = async (attempt: Promise<unknown>) => {
  let isOver = false;
  const end = () => {
    isOver = true;
  };
  // Handling both outcomes here also keeps a rejection from being reported as unhandled before the
  // test looks at `attempt`.
  attempt.then(end, end);
  while (!isOver) {
    // One step covers one pause between tries. The real `setImmediate` then lets sockets and
    // promises advance, as a single big jump would fire only the timer that is already set.
    vi.advanceTimersByTime(1_000);
    await new Promise(setImmediate);
  }
};

it("connects once to a node and returns its answers", async () => {
  answer.mockImplementation(({ method }) => ({
    body: { result: method === "getinfo" ? { testnet: true } : { blocks: 5, syncheight: 9 }, error: null },
  }));
  await expect(getDaemonInfo()).rejects.toThrow("There is no connection to tavd");
  await expect(connectRpcDaemon(node)).resolves.toBeUndefined();
  expect(answer).toHaveBeenCalledWith({ jsonrpc: "1.0", id: "getinfo", method: "getinfo", params: [] });
  // Without an argument the credentials given before are used. They match the open connection, so
  // it is reported as connected already.
  await expect(connectRpcDaemon()).resolves.toEqual({ connected: true });
  await expect(getDaemonInfo()).resolves.toEqual({ testnet: true });
  await expect(getBlockChainInfo()).resolves.toEqual({ blockCount: 5, syncHeight: 9 });
  expect(getVavaRpcCredentials()).toEqual(node);

  // Another port means another node, so the connection must survive; the next call still finds it.
  dropConnectionTo({ ...node, rpc_port: "1" });
  await expect(connectRpcDaemon(node)).resolves.toEqual({ connected: true });
  dropConnectionTo(node);
  await expect(connectRpcDaemon(node)).resolves.toBeUndefined();
});

it.each([
  { name: "an error of the node", reply: { body: { error: { message: "no such block" } } }, text: "no such block" },
  { name: "a status", reply: { status: 503, body: "busy" }, text: "Not ok response: Service Unavailable" },
  { name: "an answer that is no JSON", reply: { body: "<html>" }, text: "JSON" },
])("fails with $name", async ({ reply, text }) => {
  // The first reply is used up by the getinfo call that opens the connection, the second by the
  // call under test.
  answer.mockReturnValueOnce({ body: { result: {} } });
  await connectRpcDaemon(node);
  answer.mockReturnValueOnce(reply);
  await expect(getDaemonInfo()).rejects.toThrow(text);
});

// up to 300 connections, which can take long on a busy machine
it("forgets a failed connection, so that other credentials open a new one", async () => {
  answer.mockReturnValue({ status: 503, body: "busy" });
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  // The other host name makes these credentials differ from `node`. A 503 is no refusal, so it is
  // retried until all 300 tries are used.
  const silent = connectRpcDaemon({ ...node, rpc_host: "localhost" });
  await hurry(silent);
  await expect(silent).rejects.toThrow("Timeout attempting to connect to tavd");
  answer.mockReturnValue({ body: { result: {} } });
  await expect(connectRpcDaemon(node)).resolves.toBeUndefined();
});

it("does not retry when the node refuses the password, or uses another curve", async () => {
  // Timers are real here: a 401 must end the attempt on the first try, whereas retrying would
  // pause a second after each of up to 300 tries.
  await expect(connectRpcDaemon({ ...node, rpc_pass: "wrong" })).rejects.toThrow("Not ok response: Unauthorized");

  const other = createServer({ cert: certificate, key, ecdhCurve: "P-256" });
  await new Promise<void>((resolve) => other.listen(0, "127.0.0.1", resolve));
  const { port } = other.address() as AddressInfo;
  // the page recognises this word
  await expect(connectRpcDaemon({ ...node, rpc_port: String(port) })).rejects.toThrow("SSLV3_ALERT_HANDSHAKE_FAILURE");
  other.close();
});

it("waits for the node's certificate, but not for ever", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const missing = path.join(directory, "missing.cert");
  const attempt = connectRpcDaemon({ ...node, rpc_cert: missing });
  // The file is looked for 30 times, a second apart, before the attempt fails.
  await hurry(attempt);
  await expect(attempt).rejects.toThrow(`rpc cert ${missing}' does not exist`);
});

it("aborts an attempt at once when the page cancels it, or when other credentials replace it", async () => {
  const missing = { ...node, rpc_cert: path.join(directory, "missing.cert") };
  // The faked timer is never advanced, so both attempts stay in their first pause. Their rejection
  // can come only from being dropped or replaced.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const dropped = connectRpcDaemon(missing);
  dropVAVASocket();
  await expect(dropped).rejects.toThrow("The connection to tavd was dropped");
  const replaced = connectRpcDaemon(missing);
  answer.mockReturnValue({ body: { result: {} } });
  const next = connectRpcDaemon(node);
  await expect(replaced).rejects.toThrow("The connection to tavd was dropped");
  // Needs no timer, since the certificate exists and the node answers the first call.
  await next;
});
