/*
 * Tests the Lightning connectors against a gRPC server on the local machine, and the conversion of
 * invoices without any server. `running` is what the main process would report about its daemon;
 * `run` sets it but creates no files, so a test writes the certificate and the macaroon itself, or
 * leaves them out. The server of `startDaemon` can return the macaroon that it received, which
 * shows what a client really sends. The bridge is shared by all tests, while the directory and the
 * server are new for each.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { create, toBinary } from "@bufbuild/protobuf";
import { type Metadata, Server, ServerCredentials } from "@grpc/grpc-js";
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { getClient } from "#app/middleware/grpcClient.ts";
import { readPlain } from "#app/middleware/plainRecord.ts";
import { InvoiceSchema, type Invoice_InvoiceState as InvoiceState } from "#proto/gen/lnrpc_pb.ts";
import { selfSigned } from "#simnet/daemon/certificates.ts";
import { startBridge, useTemporaryHome } from "#test/bridge/testBridge.ts";
import { TIMEOUT_MS } from "#test/eventually.ts";
import { formatInvoice } from "./ln.ts";

/** The daemon that the main process runs. */
let running: { address: string; port: number; certPath: string; macaroonPath: string };
/**
 * The function reads `running` at each call, so a test can change the daemon after the bridge was
 * started.
 */
const { ln, wallet } = startBridge({ "zerira-creds": () => running });
const run = (port: number) => {
  const [certPath, macaroonPath] = ["tls.cert", "admin.macaroon"].map((name) => join(directory, name));
  running = { address: "127.0.0.1", port, certPath, macaroonPath };
  return running;
};
/**
 * Messages pass as raw bytes, so the server and the test's own requests need no message types.
 */
const asIs = (bytes: Buffer) => bytes;

let directory: string;
let server: Server;
let restoreHome: () => void;
beforeAll(() => {
  restoreHome = useTemporaryHome();
});
afterAll(() => restoreHome());
beforeEach(() => {
  directory = mkdtempSync(join(tmpdir(), "quelmont-ln-"));
  server = new Server();
});
afterEach(() => {
  // Stands here and not in the test with the false timers, so that it also happens when that test
  // fails.
  vi.useRealTimers();
  server.forceShutdown();
  rmSync(directory, { recursive: true });
});

/** A daemon with a single method, which returns the macaroon of the request, or the given answer. */
const startDaemon = async (service: string, answer?: Buffer) => {
  // The server presents this certificate, and a test writes the same one to the file that the
  // bridge reads.
  const own = await selfSigned("zerira");
  const path = `/${service}/GetInfo`;
  const codec = {
    requestSerialize: asIs,
    requestDeserialize: asIs,
    responseSerialize: asIs,
    responseDeserialize: asIs,
  };
  // `??` lets an empty buffer count as an answer. Without one, `get` returns a list of the values
  // sent: a single value becomes its own text, and an empty list becomes "".
  const info = ({ metadata }: { metadata: Metadata }, done: (error: null, answer: Buffer) => void) =>
    done(null, answer ?? Buffer.from(String(metadata.get("macaroon"))));
  server.addService({ info: { path, requestStream: false, responseStream: false, ...codec } }, { info });
  const credentials = ServerCredentials.createSsl(null, [
    { private_key: Buffer.from(own.key), cert_chain: Buffer.from(own.certificate) },
  ]);
  const port = await new Promise<number>((resolve, reject) => {
    server.bindAsync("127.0.0.1:0", credentials, (error, bound) => (error ? reject(error) : resolve(bound)));
  });
  // Uses the client that the bridge registered under this key, and thus the credentials that the
  // connector gave it.
  const ask = (key: string) =>
    new Promise<string>((resolve, reject) => {
      getClient(key, service).makeUnaryRequest(path, asIs, asIs, Buffer.alloc(0), (error, answer) =>
        error ? reject(error) : resolve(String(answer)),
      );
    });
  return { port, certificate: own.certificate, ask };
};

it("waits for the daemon's files and sends the macaroon with every call", async () => {
  const { port, certificate, ask } = await startDaemon("lnrpc.Lightning");
  const { certPath, macaroonPath } = run(port);
  // Not awaited yet: the call begins while neither file exists. The macaroon is written right
  // after, and the certificate 100 ms later.
  const opening = ln.getLightningClient("127.0.0.1", port, certPath, macaroonPath);
  setTimeout(() => writeFileSync(certPath, certificate), 100);
  writeFileSync(macaroonPath, Uint8Array.of(0xab, 0x01));
  // The two bytes 0xab and 0x01 must arrive as hexadecimal text.
  expect(await ask(await opening)).toBe("ab01");
});

it.each([
  { other: "host", changes: { address: "example.org" } },
  { other: "port", changes: { port: 2 } },
  { other: "file in place of the macaroon", changes: { macaroonPath: "/etc/passwd" } },
])("connects only to the running daemon: not to another $other", async ({ changes }) => {
  // Each case changes one value of the running daemon. No server listens here, since the call must
  // be refused before it connects.
  const { address, port, certPath, macaroonPath } = { ...run(1), ...changes };
  await expect(ln.getLightningClient(address, port, certPath, macaroonPath)).rejects.toThrow(
    "not the Lightning daemon",
  );
});

it("pushes no coins on the main network, whatever the page writes into the configuration", async () => {
  // An empty message decodes to the default values, so `testnet` is false and the daemon appears
  // to run on the main network.
  const { port, certificate } = await startDaemon("lnrpc.Lightning", Buffer.alloc(0));
  const { certPath, macaroonPath } = run(port);
  writeFileSync(certPath, certificate);
  writeFileSync(macaroonPath, "any");
  const client = await ln.getLightningClient("127.0.0.1", port, certPath, macaroonPath);
  // The page claims the test network, yet the daemon's answer must decide. The refusal comes
  // before the node's key "00" is looked at.
  wallet.getGlobalCfg().set("network", "testnet");
  await expect(ln.openChannel(client, "00", 1000, 1)).rejects.toThrow("on the test network only");
});

it("sends no macaroon to the unlock service", async () => {
  const { port, certificate, ask } = await startDaemon("lnrpc.WalletUnlocker");
  const { certPath } = run(port);
  writeFileSync(certPath, certificate);
  // No path of a macaroon is given, so the server sees none and answers with an empty text.
  expect(await ask(await ln.getWalletUnlockerClient("127.0.0.1", port, certPath))).toBe("");
});

it("gives up after 30 attempts to read a file, and names it", async () => {
  // Only `setTimeout` is replaced. The file accesses between the attempts still take real time.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const { certPath } = run(1);
  let failure: Error | undefined;
  // Not awaited, because the promise can't settle until the loop below moves the time forward.
  ln.getLNInvoiceClient("127.0.0.1", 1, certPath).catch((error) => {
    failure = error;
  });
  let seconds = 0;
  for (; !failure && seconds < 60; seconds++) {
    // The next timer is set only after a real file access, so moving the time at once could miss
    // it. The turn in which the failure arrives is counted like the others, and the limit of 60
    // ends the loop if it never does.
    await vi.waitUntil(() => failure || vi.getTimerCount() > 0, { interval: 1, timeout: TIMEOUT_MS });
    vi.advanceTimersByTime(1000);
  }
  expect(failure?.message).toBe(`file ${certPath} does not exist`);
  expect(seconds).toBe(30);
});

const hourAgo = Math.floor(Date.now() / 1000) - 3600;
// With a creation 3600 s ago, an expiry of 7200 s leaves an hour, and one of 3500 s ended 100 s
// ago. A settled invoice stays settled after that time, but a canceled one becomes expired. State
// 3 has no name of its own and gives an empty status.
it.each([
  { state: 0, expiry: 7200, status: "open" },
  { state: 0, expiry: 3500, status: "expired" },
  { state: 1, expiry: 3500, status: "settled" },
  { state: 2, expiry: 7200, status: "canceled" },
  { state: 2, expiry: 3500, status: "expired" },
  { state: 3, expiry: 7200, status: "" },
])("an invoice of state $state that held for $expiry s an hour ago is '$status'", ({ state, expiry, status }) => {
  const bytes = toBinary(
    InvoiceSchema,
    create(InvoiceSchema, {
      state: state as InvoiceState,
      expiry: BigInt(expiry),
      creationDate: BigInt(hourAgo),
      rHash: Uint8Array.of(0, 255),
    }),
  );
  // The invoice is read from its encoded form, like an answer of the daemon. The bytes 0 and 255
  // are "AP8=" in base64 and "00ff" in hexadecimal.
  expect(formatInvoice(readPlain(InvoiceSchema, bytes))).toMatchObject({ status, rHash: "AP8=", rHashHex: "00ff" });
});

it("skips an invoice that the daemon could not decode", () => {
  // No bytes at all decode to an invoice with default values, of which only the payment request
  // matters here.
  const invoice = readPlain(InvoiceSchema, new Uint8Array(0));
  expect(formatInvoice({ ...invoice, paymentRequest: "[ERROR] unknown" })).toBeUndefined();
});
