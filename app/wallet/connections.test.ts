/*
 * Calls the wallet part of the bridge against a daemon that the tests start themselves, over real
 * connections, and checks how connection keys, errors and streams behave. One daemon and one
 * bridge serve nearly the whole file, while a fresh wallet service key is opened before each test.
 * Opening a connection yields a key, and later calls pass that key first. What the bridge hears
 * from outside the daemon, such as the result of starting a wallet, is set in `answers` before the
 * call that needs it.
 */
import { once } from "node:events";
import { type AddressInfo, createServer } from "node:net";
import { status } from "@grpc/grpc-js";
import { afterAll, beforeAll, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import type { ClientKey } from "#app/constants/records.ts";
import { startBridge, startDaemon, useTemporaryHome } from "#test/bridge/testBridge.ts";
import { eventually } from "#test/eventually.ts";

let restoreHome: () => void;
let daemon: Awaited<ReturnType<typeof startDaemon>>;
/**
 * `answers` is shared and can be changed: a test writes the reply under the request's name, such
 * as "stop-wallet", just before the call.
 */
const { wallet, answers } = startBridge();
let walletService: ClientKey;

beforeAll(async () => {
  restoreHome = useTemporaryHome();
  daemon = await startDaemon({
    WalletService: {
      bestBlock: (_call, done) => done(null, { height: 7 }),
      balance: (_call, done) => done({ code: status.NOT_FOUND, details: "no such account" }),
      // never answers
      ticketPrice: () => {},
      // Sends two messages, then ends only if the request begins at height 1. With another height,
      // such as 0, the stream stays open, which the test of cancelling needs.
      rescan: (call) => {
        for (const rescannedThrough of [1, 2]) call.write({ rescannedThrough });
        if (call.request.beginHeight === 1) call.end();
      },
    },
  });
});
// A new key for each test, since stopping or replacing the wallet closes the keys opened before
// it.
beforeEach(async () => {
  walletService = await daemon.open(wallet.getWalletService);
});
afterAll(() => {
  daemon.kill();
  restoreHome();
});

it("gives every connection its own key, valid for its own service only", async () => {
  const second = await daemon.open(wallet.getWalletService);
  const votingService = await daemon.open(wallet.getVotingService);
  expect(walletService).toMatch(/^[A-Za-z0-9]{32}$/);
  expect(second).not.toBe(walletService);
  // The daemon sends a height only, so the empty hash is how a field that was left out reaches the
  // caller.
  await expect(wallet.bestBlock(second)).resolves.toEqual({ height: 7, hash: "" });
  await expect(wallet.bestBlock(votingService)).rejects.toThrow(
    "A connection to walletrpc.VotingService cannot call walletrpc.WalletService",
  );
  // A text that was not given out as a key fails on its own, apart from the check of the service
  // above.
  await expect(wallet.bestBlock("x")).rejects.toThrow("No daemon connection is known by this key");
});

it.runIf(process.platform === "linux")("says nothing to a program of another user", async () => {
  // The server below belongs to the user who runs the test. With another number reported for the
  // current user, it looks like somebody else's program.
  const getuid = vi.spyOn(process, "getuid").mockReturnValue(12345);
  onTestFinished(() => getuid.mockRestore());
  const received: number[] = [];
  const stranger = createServer((socket) => {
    // Without resume() the socket would stay paused, and its closing might not be seen. Each
    // closed connection adds the number of bytes that it received.
    socket.resume().on("close", () => received.push(socket.bytesRead));
  }).listen(0, "127.0.0.1");
  onTestFinished(() => void stranger.close());
  await once(stranger, "listening");
  // Leaves out the daemon's own port, so that the stranger's port can take its place in an
  // otherwise valid connection.
  const [testnet, name, address, , ...identity] = daemon.connection;
  const { port } = stranger.address() as AddressInfo;
  // it would go on trying for half a minute
  wallet.getWalletService(testnet, name, address, port, ...identity).catch(() => {});
  // One entry of 0 means that a connection was made and closed without a single byte. An empty
  // list would mean that nobody had connected yet.
  await eventually(() => expect(received).toEqual([0]));
});

it("rejects at once without the wallet's certificate", async () => {
  const [testnet, , ...rest] = daemon.connection;
  vi.spyOn(console, "log").mockReturnValue();
  // The promise rejects with the bare text and not with an Error, which is why toBe compares it
  // directly.
  await expect(wallet.getWalletService(testnet, "other", ...rest)).rejects.toBe(
    "Unable to load tavwallet certificate.  tavwallet not running?",
  );
});

it("passes on a daemon's error with its status and the whole message", async () => {
  // The catch turns the rejection into a value, so that both its code and its text can be
  // examined.
  const error = await wallet.getBalance(walletService, 5, 1).catch((failure) => failure);
  expect(error.code).toBe(status.NOT_FOUND);
  expect(String(error)).toBe("5 NOT_FOUND: no such account");
});

// The process number decides. After a stop the key is dead; a second start that reports pid 1
// again leaves the connection open; pid 2 closes it, although the port is the same.
it("closes a wallet's connections when its daemon is stopped or replaced by another one", async () => {
  answers["stop-wallet"] = true;
  await wallet.stopWallet();
  await expect(wallet.bestBlock(walletService)).rejects.toThrow("This daemon connection was closed with its wallet");

  answers["start-wallet"] = { pid: 1, port: "1" };
  await wallet.startWallet("test", true, {});
  const next = await daemon.open(wallet.getWalletService);
  await wallet.startWallet("test", true, {});
  await expect(wallet.bestBlock(next)).resolves.toMatchObject({ height: 7 });
  answers["start-wallet"] = { pid: 2, port: "1" };
  await wallet.startWallet("test", true, {});
  await expect(wallet.bestBlock(next)).rejects.toThrow("closed with its wallet");
});

it("passes a stream's messages to the newest handler, then its end", async () => {
  const heights: number[] = [];
  const stream = wallet.rescan(walletService, 1);
  stream.on("data", () => heights.push(-1));
  // This handler replaces the one before it. If both were called, the list would be -1, 1, -1, 2
  // instead of 1, 2.
  stream.on("data", ({ rescannedThrough }) => heights.push(rescannedThrough));
  await new Promise<void>((resolve) => stream.on("end", resolve));
  expect(heights).toEqual([1, 2]);
  // Emitting an event that has no handler gives null and doesn't throw.
  expect(stream.emit("unheard")).toBeNull();
});

it("ends a cancelled stream with an error that says so", async () => {
  const stream = wallet.rescan(walletService, 0);
  // Waits for a first message, so that the stream is surely running when it is cancelled. The
  // error handler is then set before cancel(), or the error could be missed.
  await new Promise((resolve) => stream.on("data", resolve));
  const failed = new Promise((resolve) => stream.on("error", resolve));
  stream.cancel();
  const error = await failed;
  expect(error).toMatchObject({ code: status.CANCELLED });
  expect(String(error)).toContain("Cancelled");
});

it("continues a stream whose handler has thrown", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const stream = wallet.rescan(walletService, 1);
  const handler = vi.fn(() => {
    throw new Error("a fault in the page");
  });
  stream.on("data", handler);
  await new Promise<void>((resolve) => stream.on("end", resolve));
  // Both messages reach the handler although it throws on the first, and the end still arrives
  // after them.
  expect(handler).toHaveBeenCalledTimes(2);
});

it("rejects all running calls when the daemon is killed", async () => {
  const silent = () => {};
  // Has a daemon of its own, because killing the shared one would break the other tests. None of
  // its three methods answers, so the calls are still running when it dies.
  const mortal = await startDaemon({ WalletService: { ticketPrice: silent, rescan: silent, getTransactions: silent } });
  const key = await mortal.open(wallet.getWalletService);
  const underWay = [
    wallet.getTicketPrice(key),
    wallet.getTransactions(key, 0, 1),
    new Promise((_resolve, reject) => wallet.rescan(key, 1).on("error", reject)),
  ];
  // The delay gives the three calls time to get under way before the daemon goes.
  setTimeout(mortal.kill, 100);
  for (const outcome of await Promise.allSettled([...underWay])) {
    expect(outcome).toMatchObject({ status: "rejected", reason: { code: expect.any(Number) } });
  }
  // A call that starts after the daemon's death is refused too, and here the status is fixed,
  // while the running ones above may carry any number.
  await expect(wallet.getTicketPrice(key)).rejects.toMatchObject({ code: status.UNAVAILABLE });
});
