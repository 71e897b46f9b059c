import type { ChildProcess } from "node:child_process";
import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { request } from "node:https";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { build } from "vite";
import { afterAll, afterEach, beforeAll, expect, it } from "vitest";
import { VersionService, WalletLoaderService, WalletService } from "#proto/gen/walletrpc_pb.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { freePort } from "#test/harness/ports.ts";
import type { TestClient } from "#test/simnet/testClient.ts";
import { connectTo } from "#test/simnet/testClient.ts";

let directory: string;
const children: ChildProcess[] = [];
const clients: TestClient[] = [];

beforeAll(async () => {
  directory = mkdtempSync(join(tmpdir(), "simnet-process-"));
  await build({
    configFile: false,
    logLevel: "error",
    ssr: { noExternal: true },
    build: { ssr: "simnet/bin/vavidurid.ts", outDir: directory, emptyOutDir: false, minify: false },
  });
  writeFileSync(join(directory, "package.json"), '{"type":"module"}');
});

afterEach(() => {
  for (const client of clients.splice(0)) client.close();
  for (const child of children.splice(0)) child.kill("SIGKILL");
});

afterAll(() => rmSync(directory, { recursive: true }));

/** Reads messages from the pipe until both the port and the certificate have arrived. */
const readFrames = async (pipe: NodeJS.ReadableStream): Promise<Record<string, string>> => {
  let bytes = Buffer.alloc(0);
  const frames: Record<string, string> = {};
  for await (const chunk of pipe) {
    bytes = Buffer.concat([bytes, chunk as Buffer]);
    while (bytes.length > 2 && bytes.length >= 6 + bytes[1] + bytes.readUInt32LE(2 + bytes[1])) {
      expect(bytes[0]).toBe(1);
      const [start, length] = [6 + bytes[1], bytes.readUInt32LE(2 + bytes[1])];
      frames[bytes.toString("utf8", 2, 2 + bytes[1])] = bytes.toString("utf8", start, start + length);
      bytes = bytes.subarray(start + length);
    }
    if (frames.grpclistener) break;
  }
  return frames;
};

const start = (name: string, ...more: string[]): { child: ChildProcess; appdata: string } => {
  const appdata = join(directory, name);
  mkdirSync(appdata, { recursive: true });
  const configuration = join(appdata, "vavidurid.conf");
  writeFileSync(configuration, `[Application Options]\ngrpclisten=127.0.0.1:0\nappdata=${appdata}\ntestnet=1\n`);
  const child = spawn(
    process.execPath,
    [
      join(directory, "vavidurid.js"),
      `--configfile=${configuration}`,
      "--gaplimit=20",
      "--issueclientcert",
      "--rpclistenerevents",
      "--pipetx=4",
      ...more,
    ],
    {
      stdio: ["ignore", "pipe", "pipe", "ignore", "pipe"],
      env: { ...process.env, QUELMONT_SIMNET: join(directory, "network") },
    },
  );
  children.push(child);
  return { child, appdata };
};

const connect = async ({ child, appdata }: ReturnType<typeof start>): Promise<TestClient> => {
  const frames = await readFrames(child.stdio[4] as NodeJS.ReadableStream);
  const client = connectTo(appdata, frames.grpclistener, frames.issuedclientcertificate);
  clients.push(client);
  return client;
};

it("reports its port, keeps running when the leader of the network is killed, and exits when asked", async () => {
  const first = start("first");
  await connect(first);
  const second = start("second");
  const client = await connect(second);
  expect(await client.call(VersionService, "version")).toMatchObject({ versionString: "10.0.0" });

  first.child.kill("SIGKILL");
  await once(first.child, "exit");
  await client.call(WalletLoaderService, "createWallet", {
    privatePassphrase: Buffer.from("x"),
    seed: new Uint8Array(32).fill(1),
  });
  expect(await client.call(WalletService, "bestBlock")).toMatchObject({ height: 0 });

  second.child.kill("SIGINT");
  expect(await once(second.child, "exit")).toEqual([0, null]);
});

it("exits with an error line when its start was ordered to fail", async () => {
  const control = await controlNetwork({ directory: join(directory, "network") });
  await control.failNextStart({ program: "vavidurid" }, "the database is locked");
  const { child } = start("failing");
  const output = text(child.stdout!);
  expect(await once(child, "exit")).toEqual([1, null]);
  expect(await output).toMatch(/\[ERR\] .*the database is locked/);
  control.leave();
});

it("opens a port for the exchange client when its options request one", async () => {
  const listen = `127.0.0.1:${await freePort()}`;
  const exchange = start("exchange", "--username=user", "--password=secret", `--rpclisten=${listen}`);
  await connect(exchange);
  const post = (auth: string): Promise<number | undefined> =>
    new Promise((resolve, reject) => {
      const call = request(`https://${listen}/`, { method: "POST", auth, rejectUnauthorized: false }, (response) => {
        response.resume();
        resolve(response.statusCode);
      });
      call.on("error", reject);
      call.end(JSON.stringify({ id: 1, method: "getinfo" }));
    });
  expect([await post("user:wrong"), await post("user:secret")]).toEqual([401, 200]);
});
