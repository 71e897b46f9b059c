/** Starts, uses and stops the local network's programs in the same way as the application. */

import { once } from "node:events";
import { connect } from "node:net";
import path from "node:path";
import { afterAll, afterEach, beforeEach, expect, it, vi } from "vitest";
import {
  closeClis,
  connectRpcDaemon,
  dropVAVASocket,
  getBlockChainInfo,
  launchTrezord,
  launchVAVA,
  launchZERIra,
  setProgramOptions,
  trezord,
  vava,
  zerira,
} from "#app/main_dev/launch.ts";
import { createLogger } from "#app/main_dev/logging.ts";
import { type Control, controlNetwork } from "#simnet/control/client.ts";
import { eventually } from "#test/eventually.ts";
import { freePort, giveNodeOwnPort } from "#test/harness/ports.ts";
import { createTestHome } from "#test/mainProcess/testHome.ts";

/**
 * The tests call the application's own launch functions and check what these return, what they
 * send to `page` and whether the programs end. All tests share one home, one node directory and
 * the `page` mock, so each must leave no program running for the next. The program path is set
 * before any launch. `control` connects before each test, so that a failure can be ordered before
 * the program starts.
 */
const { home, remove } = createTestHome();
setProgramOptions({ isDebug: false, customBinPath: path.resolve("build/simnet") });
createLogger();

const page = { send: vi.fn() };

const appdata = path.join(home, "node");
await giveNodeOwnPort(appdata);

let control: Control;
beforeEach(async () => {
  // The mock is shared, and an earlier test's messages would break the check that nothing was
  // sent.
  page.send.mockClear();
  control = await controlNetwork();
});
afterEach(async () => {
  closeClis();
  dropVAVASocket();
  // Waits for the real exits, because the next test starts the node in the same directory.
  await Promise.all([vava, trezord, zerira].map((program) => program.stopped()));
  control.leave();
});
afterAll(remove);

it("starts the full node, which synchronises", async () => {
  await connectRpcDaemon(await launchVAVA(page, true, appdata));
  // This must be read before the node has caught up, or the comparison below fails.
  const first = await getBlockChainInfo();
  expect(first.blockCount).toBeLessThan(first.syncHeight);
  await expect.poll(getBlockChainInfo).toEqual({ blockCount: first.syncHeight, syncHeight: first.syncHeight });
  expect(page.send).not.toHaveBeenCalled();
});

// `failure` is what the simulated node is told to do, and `error` is the text that must reach both
// the caller and the page.
it.each([
  { failure: "the data directory is in use", error: "[ERR] TAVD: the data directory is in use" },
  { failure: "panic", error: "panic: runtime error" },
  { failure: "warning", error: "a warning on the standard error" },
])("reports why the full node fails: $failure", async ({ failure, error }) => {
  await control.failNextStart({ program: "vava" }, failure);
  await expect(launchVAVA(page, true, appdata)).rejects.toThrow(error);
  expect(page.send).toHaveBeenCalledWith("error-received", true, expect.stringContaining(error));
});

it("waits for a full node that is upgrading its database", async () => {
  // Unlike the failures above, an upgrade must not reject the launch, but only send a warning.
  await control.failNextStart({ program: "vava" }, "upgrade");
  await launchVAVA(page, true, appdata);
  expect(page.send).toHaveBeenCalledWith("warning-received", true, expect.stringContaining("Upgrading database"));
});

it("starts and stops the Lightning daemon and the hardware-wallet bridge", async () => {
  vi.stubEnv("QUELMONT_TREZOR_BRIDGE_URL", `http://127.0.0.1:${await freePort()}`);
  // With port 0 the system picks a free one, so the test connects to the port that the launch
  // returns.
  vi.stubEnv("QUELMONT_ZERIRA_PORT", "0");
  await expect(launchTrezord()).resolves.toContain("trezord is starting");
  const { address, port } = await launchZERIra(0, 1, undefined, home, true, false);
  // A refused connection makes `once` reject, and `eventually` tries again until the daemon
  // listens.
  await eventually(async () => {
    const socket = connect(port, address);
    await once(socket, "connect");
    socket.destroy();
  });
  closeClis();
  await eventually(() => expect([trezord.getPid(), zerira.getPid()]).toEqual([undefined, undefined]));
  await Promise.all([trezord.stopped(), zerira.stopped()]);
});
