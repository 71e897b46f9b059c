/*
 * Bundles the wallet daemon into a program once, then runs it in child processes and checks what
 * can be seen from outside: exit codes, printed lines and open ports. The daemons and the control
 * client meet through one network directory, while each daemon gets a wallet directory of its own,
 * named by the test. Children and gRPC clients go into shared lists that are emptied after each
 * test, so a failed expectation does not leave a daemon running for the next one.
 */
import type { ChildProcess } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { request } from "node:https";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { build } from "vite";
import { afterAll, afterEach, beforeAll, expect, it } from "vitest";
import { VersionService, WalletLoaderService, WalletService } from "#proto/gen/walletrpc_pb.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { freePort } from "#test/harness/ports.ts";
import { type DaemonProcess, startDaemonProcess } from "#test/simnet/daemonProcess.ts";
import type { TestClient } from "#test/simnet/testClient.ts";

let directory: string;
const children: ChildProcess[] = [];
const clients: TestClient[] = [];

beforeAll(async () => {
  directory = mkdtempSync(join(tmpdir(), "simnet-process-"));
  // With noExternal the dependencies are bundled too, since the temporary directory has no
  // node_modules from which the program could load them.
  await build({
    configFile: false,
    logLevel: "error",
    ssr: { noExternal: true },
    build: { ssr: "simnet/bin/vavidurid.ts", outDir: directory, emptyOutDir: false, minify: false },
  });
  // Without this file beside it, Node would not take the .js bundle for an ES module by its type
  // setting.
  writeFileSync(join(directory, "package.json"), '{"type":"module"}');
});

afterEach(() => {
  // Taking the entries out with splice(0) means that no client is closed, and no child killed, a
  // second time after a later test.
  for (const client of clients.splice(0)) client.close();
  for (const child of children.splice(0)) child.kill("SIGKILL");
});

afterAll(() => rmSync(directory, { recursive: true }));

const start = (name: string, ...options: string[]): DaemonProcess => {
  const program = join(directory, "vavidurid.js");
  const place = { program, appdata: join(directory, name), network: join(directory, "network") };
  const daemon = startDaemonProcess(place, ...options);
  children.push(daemon.child);
  return daemon;
};

const connect = async (daemon: DaemonProcess): Promise<TestClient> => {
  const client = await daemon.connect();
  clients.push(client);
  return client;
};

it("reports its port, keeps running when the leader of the network is killed, and exits when asked", async () => {
  const first = start("first");
  // Waiting for the first daemon before the second starts makes the first one the leader of the
  // network.
  await connect(first);
  const second = start("second");
  const client = await connect(second);
  expect(await client.call(VersionService, "version")).toMatchObject({ versionString: "10.0.0" });

  // SIGKILL cannot be handled, so this daemon never gets to leave the network in an orderly way.
  first.child.kill("SIGKILL");
  await once(first.child, "exit");
  await client.call(WalletLoaderService, "createWallet", {
    privatePassphrase: Buffer.from("x"),
    seed: new Uint8Array(32).fill(1),
  });
  expect(await client.call(WalletService, "bestBlock")).toMatchObject({ height: 0 });

  second.child.kill("SIGINT");
  // The pair is exit code and signal. The null shows that the daemon handled SIGINT and ended by
  // itself.
  expect(await once(second.child, "exit")).toEqual([0, null]);
});

it("exits with an error line when its start was ordered to fail", async () => {
  const control = await controlNetwork({ directory: join(directory, "network") });
  await control.failNextStart({ program: "vavidurid" }, "the database is locked");
  const { child } = start("failing");
  // Reading begins before the wait for the exit, so that the output is collected while the process
  // still runs.
  const output = text(child.stdout!);
  expect(await once(child, "exit")).toEqual([1, null]);
  expect(await output).toMatch(/\[ERR\] .*the database is locked/);
  control.leave();
});

it("opens a port for the exchange client when its options request one", async () => {
  // The port must be known beforehand, because the daemon reports only the address of its gRPC
  // server.
  const listen = `127.0.0.1:${await freePort()}`;
  const exchange = start("exchange", "--username=user", "--password=secret", `--rpclisten=${listen}`);
  await connect(exchange);
  const post = (auth: string): Promise<number | undefined> =>
    new Promise((resolve, reject) => {
      const call = request(`https://${listen}/`, { method: "POST", auth, rejectUnauthorized: false }, (response) => {
        // The body is not needed, but it must be consumed for the response to end.
        response.resume();
        resolve(response.statusCode);
      });
      call.on("error", reject);
      call.end(JSON.stringify({ id: 1, method: "getinfo" }));
    });
  expect([await post("user:wrong"), await post("user:secret")]).toEqual([401, 200]);
});
