/*
 * Tests the simulated node through the application's own connection code. Each test gets a
 * temporary directory with its own network, which the tests steer through the control client: they
 * mine blocks and order failures or delays. Nodes are started on a free port with a configuration
 * file, and their stop functions are collected for the cleanup.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, it } from "vitest";
import { connectRpcDaemon, dropVAVASocket, getBlockChainInfo, getDaemonInfo } from "#app/main_dev/nodeConnection.ts";
import type { Control } from "#simnet/control/client.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { freePort } from "#test/harness/ports.ts";
import { startNode } from "./node.ts";
import { readOptions } from "./options.ts";

let directory: string;
let control: Control;
const ends: (() => unknown)[] = [];

beforeEach(async () => {
  directory = mkdtempSync(join(tmpdir(), "simnet-vava-"));
  control = await controlNetwork({ directory });
  await control.change({ blockSeconds: 0 });
});

afterEach(async () => {
  dropVAVASocket();
  // Nodes stop in reverse order, before the network is left and the directory they use is deleted.
  // splice() empties the list for the next test.
  for (const end of ends.splice(0).reverse()) await end();
  control.leave();
  rmSync(directory, { recursive: true });
});

const file = (name: string): string => join(directory, name);

/** Starts a node with a configuration file and connects to it like the application. */
const start = async () => {
  const port = await freePort();
  // The password contains a hash sign, which must not be read as the beginning of a comment;
  // connect() uses the same password.
  writeFileSync(file("vava.conf"), `[Application Options]\nrpcuser=user\nrpcpass=pa#ss\nrpclisten=127.0.0.1:${port}\n`);
  const options = readOptions([
    "--testnet",
    `--rpccert=${file("rpc.cert")}`,
    `--rpckey=${file("rpc.key")}`,
    `--appdata=${file("node")}`,
    `--configfile=${file("vava.conf")}`,
  ]);
  const lines: string[] = [];
  const stop = await startNode(options, (level, text) => lines.push(`[${level}] ${text}`), directory);
  // Registered only after a successful start. A test may also stop the node itself, so the
  // function must bear a second call.
  ends.push(stop);
  const credentials = { rpc_user: "user", rpc_cert: file("rpc.cert"), rpc_host: "127.0.0.1", rpc_port: String(port) };
  const connect = () => connectRpcDaemon({ ...credentials, rpc_pass: "pa#ss" });
  return { lines, stop, connect };
};

it("accepts the application's credentials and synchronises after each start", async () => {
  // The second round uses the same data directory, so it shows what a node does after a restart.
  for (const restarts of [0, 1]) {
    const { lines, stop, connect } = await start();
    expect(lines.join()).toContain("New valid peer");
    await connect();
    expect(await getDaemonInfo()).toMatchObject({ testnet: true });
    const heights = [];
    for (let polls = 0; polls < 3; polls++) heights.push((await getBlockChainInfo()).blockCount);
    const { height } = control.network.chain.tip;
    // After a restart the node resumes near the tip: at a height of 100, the first poll must give
    // more than 80 and the third exactly 100.
    expect(heights[0]).toBeGreaterThan(restarts ? height - 20 : 0);
    expect(heights[1]).toBeGreaterThan(heights[0]);
    expect(heights[2]).toBe(height);
    await control.mine();
    expect(await getBlockChainInfo()).toEqual({ blockCount: height + 1, syncHeight: height + 1 });
    dropVAVASocket();
    await stop();
  }
});

it("fails as ordered: at its start, with a status, with an error", async () => {
  await control.failNextStart({ program: "vava" }, "the database is in use by another process");
  await expect(start()).rejects.toThrow("the database is in use by another process");

  const { connect } = await start();
  await connect();
  const target = { program: "vava", call: "getinfo" };
  await control.refuseNext(target, "", 401);
  await expect(getDaemonInfo()).rejects.toThrow("Not ok response: Unauthorized");
  // Without a status, the text itself must arrive as the error. Each order applies to one call, as
  // the last request succeeds again.
  await control.refuseNext(target, "still indexing");
  await expect(getDaemonInfo()).rejects.toThrow("still indexing");
  await expect(getDaemonInfo()).resolves.toHaveProperty("testnet");
});

it("can be kept without a peer, and still answers while it is stopping slowly", async () => {
  // Unlike other texts, this one does not make the start fail; the node listens but finds no peer.
  await control.failNextStart({ program: "vava" }, "lonely");
  const { connect, lines, stop } = await start();
  expect(lines.join()).toContain("listening");
  expect(lines.join()).not.toContain("New valid peer");
  await connect();

  await control.delayNext({ program: "vava", call: "stop" }, 2000);
  // Not awaited yet, so that the next request reaches the node while its stop is delayed.
  const stopping = stop();
  await expect(getDaemonInfo()).resolves.toHaveProperty("testnet");
  await stopping;
  await expect(getDaemonInfo()).rejects.toThrow();
});
