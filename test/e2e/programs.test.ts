/** Supervises the external programs without a window, with the local network's programs. */
import { readFileSync } from "node:fs";
import path from "node:path";
import { connect } from "node:tls";
import { afterAll, expect, it, vi } from "vitest";
import * as ipc from "#app/main_dev/ipc.ts";
import { closeClis, getVaviduridGrpcKeyCert, setProgramOptions, vavidurid } from "#app/main_dev/launch.ts";
import { createLogger } from "#app/main_dev/logging.ts";
import { getWalletPath } from "#app/main_dev/paths.ts";
import { eventually } from "#test/eventually.ts";
import { createTestHome } from "#test/mainProcess/testHome.ts";

const { remove } = createTestHome();
// The daemon is started from `build/simnet`, so these programs must have been built before the
// test runs.
setProgramOptions({ isDebug: false, customBinPath: path.resolve("build/simnet") });
createLogger();
// The test home is deleted last: until the daemon has stopped, it may still be using the files
// there.
afterAll(async () => {
  closeClis();
  await vavidurid.stopped();
  remove();
});

/**
 * Takes the place of the window's page and records the messages sent to it, which the test reads
 * to learn of the daemon's end.
 */
const page = { send: vi.fn() };
const mainWindow = { webContents: page, showAlert: vi.fn(), close: vi.fn() };

/** Connects to the daemon like the bridge, with certificates on both sides. */
const greet = (port: string) =>
  new Promise((resolve, reject) => {
    // The same buffer serves as certificate and as key, so it must contain both. It is fetched at
    // each call, since the daemon has been started anew before the second one.
    const identity = Buffer.from(getVaviduridGrpcKeyCert()!);
    const ca = readFileSync(path.join(getWalletPath(true, "mine"), "rpc.cert"));
    const socket = connect({
      host: "127.0.0.1",
      port: Number(port),
      ca,
      cert: identity,
      key: identity,
      ALPNProtocols: ["h2"],
    });
    socket.on("error", reject);
    // the server sends first, once it has accepted the client's certificate
    socket.once("data", () => {
      resolve(socket.alpnProtocol);
      socket.destroy();
    });
  });

it("runs the wallet daemon, and restarts it after it was killed from outside", async () => {
  expect(ipc.createWallet(true, "mine")).toBe(true);
  const start = () =>
    ipc.startWallet({ mainWindow, daemonIsAdvanced: false, testnet: true, walletName: "mine", rpc: {} });
  const { pid, port } = await start();
  await expect(greet(port)).resolves.toBe("h2");

  // The signal goes straight to the process, past the application's own functions, so the
  // application has to notice the end itself. Waiting for its message ensures that the second
  // start doesn't come before that.
  process.kill(pid, "SIGKILL");
  await eventually(() => expect(page.send).toHaveBeenCalledWith("error-received", false, expect.any(String)));
  const next = await start();
  expect(next.pid).not.toBe(pid);
  await expect(greet(next.port)).resolves.toBe("h2");

  expect(await ipc.removeWallet(true, "mine")).toBe(true);
  // The killed daemon remains the one thing reported: neither the restart nor the removal of the
  // wallet has sent another message.
  expect(page.send).toHaveBeenCalledOnce();
});
