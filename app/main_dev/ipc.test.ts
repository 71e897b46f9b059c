import { once } from "node:events";
import {
  chmodSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from "node:fs";
import { type AddressInfo, createServer } from "node:net";
import path from "node:path";
import { afterAll, afterEach, expect, it, onTestFinished, vi } from "vitest";
import { getWalletCfg } from "#app/config/index.ts";
import * as daemonConf from "#app/config/walletDaemonConf.ts";
import { EXTERNALREQUEST_TREZOR_BRIDGE } from "#app/constants/quelmont.ts";
import { eventually } from "#test/eventually.ts";
import { freePort } from "#test/harness/ports.ts";
import { createTestHome } from "#test/mainProcess/testHome.ts";
import { allowExternalRequest } from "./externalRequests.ts";
import * as ipc from "./ipc.ts";
import { isProcessAlive } from "./isProcessAlive.ts";
import { findFreePort } from "./localPort.ts";
import { createLogger, getLogFileName } from "./logging.ts";
import { getVavaRpcCredentials } from "./nodeConnection.ts";
import { getWalletDb, getWalletPath } from "./paths.ts";
import { closeClis } from "./stopPrograms.ts";
import { trezord } from "./trezord.ts";
import { vava } from "./vava.ts";
import { vavidurid } from "./vavidurid.ts";
import { GetZeriraCreds, GetZeriraPID, zerira } from "./zerira.ts";

vi.mock("#app/config/walletDaemonConf.ts", { spy: true });
vi.mock("./localPort.ts", { spy: true });

const { home, writeProgram, readStarts, readLog, remove } = createTestHome();
createLogger();
mkdirSync(getWalletPath(true), { recursive: true });

const page = { send: vi.fn() };
const mainWindow = { webContents: page, showAlert: vi.fn(), close: vi.fn() };

afterEach(async () => {
  closeClis();
  await Promise.all([vava, vavidurid, zerira, trezord].map((program) => program.stopped()));
});
afterAll(remove);

const start = (walletName: string, rpc = {}) =>
  ipc.startWallet({ mainWindow, daemonIsAdvanced: false, testnet: true, walletName, rpc });

const finish = (walletName: string) => {
  mkdirSync(path.dirname(getWalletDb(true, walletName)), { recursive: true });
  writeFileSync(getWalletDb(true, walletName), "");
};

/** Creates a wallet on another disk, with a link to it; returns its directory. */
const moveWallet = (walletName: string) => {
  const moved = path.join(home, "disk", walletName);
  mkdirSync(path.join(moved, "testnet3"), { recursive: true });
  for (const name of ["config.json", "testnet3/wallet.db"]) writeFileSync(path.join(moved, name), "{}");
  symlinkSync(moved, getWalletPath(true, walletName));
  return moved;
};

/** A wallet daemon that reports port 7 and takes time to stop, writing to its directory until the end. */
const writeWalletDaemon = () =>
  writeProgram(
    "vavidurid",
    `const { mkdirSync, writeFileSync, createWriteStream } = require("node:fs");
const directory = process.argv[2].split("=")[1].replace("/vavidurid.conf", "");
process.removeAllListeners("SIGINT");
process.on("SIGINT", () => setTimeout(() => {
  mkdirSync(directory, { recursive: true });
  writeFileSync(directory + "/late", "");
  process.exit(0);
}, 200));
createWriteStream("", { fd: 4 }).write("\\x01\\x0cgrpclistener\\x03\\0\\0\\0h:7");`,
  );

it.each(["", ".", "..", "a/b", "../testnet", "half of \ud83d", "é".repeat(128)])(
  "no operation takes '%s' for a wallet's name",
  async (name) => {
    finish("kept");
    expect(ipc.createWallet(true, name)).toBe(false);
    expect(await ipc.removeWallet(true, name)).toBe(name ? false : undefined);
    expect(await ipc.removeZerira(name, true)).toBe(false);
    await expect(start(name)).rejects.toThrow("This is no name of a wallet");
    expect(readdirSync(getWalletPath(true))).toEqual(["kept"]);
  },
);

it("starts a wallet without the exchange's port while another program uses that", async () => {
  const other = createServer().listen(0, "127.0.0.1");
  onTestFinished(() => void other.close());
  await once(other, "listening");
  writeWalletDaemon();
  ipc.createWallet(true, "trading");
  finish("trading");
  const rpcListen = `127.0.0.1:${(other.address() as AddressInfo).port}`;
  const rpc = { rpcUser: "u", rpcPass: "p", rpcListen, rpcCert: path.join(getWalletPath(true, "trading"), "rpc.cert") };
  expect(await start("trading", rpc)).toMatchObject({ port: "7", lacksRpc: true });
  expect(readStarts("vavidurid").at(-1)!.join()).not.toContain("--rpclisten=");
  // otherwise the daemon would listen on its default port
  expect(readFileSync(path.join(getWalletPath(true, "trading"), "vavidurid.conf"), "utf8")).toContain("nolegacyrpc=1");
});

it("creates a wallet's directory, and never changes an existing one", async () => {
  expect(ipc.createWallet(true, "new")).toBe(true);
  expect(readdirSync(getWalletPath(true, "new")).sort()).toEqual(["config.json", "vavidurid.conf"]);
  rmSync(path.join(getWalletPath(true, "new"), "vavidurid.conf"));
  expect(ipc.createWallet(true, "new")).toBe(true);
  finish("new");
  expect(ipc.createWallet(true, "new")).toBe(false);
  expect(readdirSync(getWalletPath(true, "new")).sort()).toEqual(["config.json", "testnet3"]);
  expect(await ipc.removeWallet(true, "new")).toBe(true);
  expect(await ipc.removeWallet(true, "new")).toBe(false);

  // files from somebody else may contain a link of this name
  symlinkSync(process.env.HOME!, getWalletPath(true, "new"));
  onTestFinished(() => rmSync(getWalletPath(true, "new")));
  expect(ipc.createWallet(true, "new")).toBe(false);
});

it("removes the files of a failed creation", async () => {
  vi.mocked(daemonConf.newWalletConfigCreation).mockImplementationOnce(() => {
    throw new Error("the disk is full");
  });
  expect(ipc.createWallet(true, "failed")).toBe(false);
  expect(existsSync(getWalletPath(true, "failed"))).toBe(false);
  await eventually(() => expect(readLog()).toContain("error creating wallet: Error: the disk is full"));
});

it("lists the wallets of a network with the data in their configurations", async () => {
  ipc.createWallet(true, "listed");
  finish("listed");
  getWalletCfg(true, "listed").set("mixedaccount", 3);
  mkdirSync(getWalletPath(true, "bare"));
  writeFileSync(path.join(getWalletPath(true), "a file"), "");
  symlinkSync("unreadable", path.join(getWalletPath(true), "unreadable"));
  mkdirSync(path.join(getWalletPath(true), "no\\name"));
  // a wallet on another disk, that of a daemon which the user runs himself, and no wallet at all
  const moved = moveWallet("moved");
  const daemons = moveWallet("daemons");
  rmSync(path.join(daemons, "config.json"));
  symlinkSync(path.dirname(moved), path.join(getWalletPath(true), "elsewhere"));
  const wallets = new Map(ipc.getAvailableWallets("testnet").map((wallet) => [wallet.wallet, wallet]));
  expect(wallets.get("listed")).toMatchObject({ network: "testnet", finished: true, isPrivacy: 3, isTrezor: false });
  expect(wallets.get("bare")).toMatchObject({ finished: false, lastAccess: undefined });
  expect(wallets.get("moved")).toMatchObject({ finished: true });
  expect(["a file", "unreadable", "no\\name", "daemons", "elsewhere"].filter((name) => wallets.has(name))).toEqual([]);
  await expect(start("daemons")).rejects.toThrow("no wallet's directory");
  expect(readdirSync(daemons)).toEqual(["testnet3"]);
});

it("prepares a wallet's files before its daemon starts, and at no other time", async () => {
  writeWalletDaemon();
  mkdirSync(getWalletPath(true, "old"));
  ipc.setWatchingOnlyWallet(true);
  const { pid, port } = await start("old");
  expect(ipc.getWatchingOnlyWallet()).toBeUndefined();
  expect(port).toBe("7");
  const conf = path.join(getWalletPath(true, "old"), "vavidurid.conf");
  expect(readFileSync(conf, "utf8")).toContain("nolegacyrpc=1");
  const rpcCert = path.join(getWalletPath(true, "old"), "rpc.cert");
  const rpc = { rpcUser: "u", rpcPass: "secret", rpcListen: "127.0.0.1:0", rpcCert };
  expect(await start("old", rpc)).toEqual({ pid, port });
  expect(readFileSync(conf, "utf8")).toContain("nolegacyrpc=1");
  await eventually(() => expect(readLog()).toContain(`vavidurid already started ${pid}`));

  // no other program may use a wallet that is only being created, whatever the settings in its folder say
  getWalletCfg(true, "old").set("enableddex", true);
  ipc.stopWallet();
  await start("old", rpc);
  expect(readFileSync(conf, "utf8")).toContain("nolegacyrpc=1");
  expect(getWalletCfg(true, "old").get("enableddex")).toBe(false);

  finish("old");
  ipc.stopWallet();
  await start("old", rpc);
  expect(readFileSync(conf, "utf8")).not.toContain("nolegacyrpc");
  // every user of the machine can read the arguments, but not this file
  expect(readFileSync(conf, "utf8")).toContain("username=u\npassword=secret\n");
  expect(statSync(conf).mode & 0o777).toBe(0o600);
  expect(readStarts("vavidurid").at(-1)!.join()).not.toContain("secret");
});

it.each([
  { rpc: { rpcListen: "0.0.0.0:9110" }, refusal: "no port of this machine" },
  { rpc: { rpcListen: "127.0.0.1:1@example.org:9110" }, refusal: "no port of this machine" },
  { rpc: { rpcCert: getWalletDb(true, "old") }, refusal: "not the certificate of this wallet" },
])("starts no wallet daemon with the JSON-RPC settings $rpc", async ({ rpc, refusal }) => {
  await expect(start("old", rpc)).rejects.toThrow(refusal);
});

it.each(["rpc.cert", "testnet3", "zerira/data", "tradec/logs/tradec.log"])(
  "starts no program for a copied wallet whose %s is a link, and reads nothing through it",
  async (name) => {
    const other = path.join(home, "other");
    mkdirSync(path.join(other, "data"), { recursive: true });
    writeFileSync(path.join(other, "wallet.db"), "");
    writeWalletDaemon();
    writeProgram("zerira", "");
    const wallet = getWalletPath(true, "unpacked");
    onTestFinished(() => rmSync(wallet, { recursive: true }));
    mkdirSync(path.dirname(path.join(wallet, name)), { recursive: true });
    symlinkSync(other, path.join(wallet, name));
    const refusal = `${name} is a link`;
    await expect(start("unpacked")).rejects.toThrow(refusal);
    await expect(ipc.startZerira(0, "7", {}, wallet, true, false)).rejects.toThrow(refusal);
    await expect(ipc.startDex(wallet, true, "en")).rejects.toThrow(refusal);
    await expect(ipc.getDexLogs(wallet)).rejects.toThrow(refusal);
  },
);

it("opens a wallet that was moved to another disk, and removes only the link to it", async () => {
  writeWalletDaemon();
  const moved = moveWallet("mine");
  chmodSync(moved, 0o755);
  expect(await start("mine")).toMatchObject({ port: "7" });
  expect(statSync(moved).mode & 0o777).toBe(0o700);
  // the system would look for it beside the other disk's folder
  const beside = `${getWalletPath(true, "mine")}/../kept`;
  await expect(ipc.lnScbInfo(beside, true)).rejects.toThrow("no wallet's directory");
  await expect(start("kept", { rpcCert: `${beside}/rpc.cert` })).rejects.toThrow("not the certificate of this wallet");
  expect(await ipc.removeWallet(true, "mine")).toBe(true);
  expect(readdirSync(getWalletPath(true))).not.toContain("mine");
  expect(existsSync(path.join(moved, "testnet3/wallet.db"))).toBe(true);
});

it("removes a wallet only after its daemon's last write, whatever name the daemon got", async () => {
  writeWalletDaemon();
  ipc.createWallet(true, "open");
  finish("open");
  // as where the system ignores case
  symlinkSync("open", getWalletPath(true, "Open"));
  onTestFinished(() => rmSync(getWalletPath(true, "Open")));
  const { pid } = await start("Open");
  expect(await ipc.removeWallet(true, "open")).toBe(true);
  expect(isProcessAlive(pid)).toBe(false);
  expect(existsSync(getWalletPath(true, "open"))).toBe(false);
});

it("runs the Lightning daemon for one wallet and account, connected to the running wallet daemon", async () => {
  // whatever other programs run on this machine
  vi.mocked(findFreePort).mockImplementation(async (wanted) => wanted);
  onTestFinished(() => void vi.mocked(findFreePort).mockRestore());
  writeProgram("zerira", "");
  const wallet = getWalletPath(true, "ln");
  mkdirSync(wallet);
  const startFor = (account: number, walletPort = "7") => ipc.startZerira(account, walletPort, {}, wallet, true, true);
  const credentials = await startFor(1);
  expect(credentials).toEqual({
    address: "localhost",
    port: 10009,
    certPath: `${wallet}/zerira/tls.cert`,
    macaroonPath: `${wallet}/zerira/admin.macaroon`,
  });
  const pid = GetZeriraPID();
  await startFor(1);
  expect([GetZeriraPID(), GetZeriraCreds()]).toEqual([pid, credentials]);
  await startFor(1, "8");
  const pidOnOtherPort = GetZeriraPID();
  expect(pidOnOtherPort).not.toBe(pid);
  await startFor(2);
  expect(GetZeriraPID()).not.toBe(pidOnOtherPort);
  await eventually(() => expect(readStarts("zerira").at(-1)).toContain("--vavidurid.accountnumber=2"));
  expect(readStarts("zerira").at(-1)).toEqual([
    "--nolisten",
    "--norest",
    `--logdir=${wallet}/zerira/logs`,
    `--datadir=${wallet}/zerira/data`,
    `--tlscertpath=${wallet}/zerira/tls.cert`,
    `--tlskeypath=${wallet}/zerira/tls.key`,
    `--configfile=${wallet}/zerira/zerira.conf`,
    `--adminmacaroonpath=${wallet}/zerira/admin.macaroon`,
    "--node=tavw",
    "--vavidurid.grpchost=127.0.0.1:7",
    `--vavidurid.certpath=${wallet}/rpc.cert`,
    "--vavidurid.accountnumber=2",
    "--wtclient.active",
    "--wtclient.sweep-fee-rate=10000000",
    "--testnet",
    "--autopilot.active",
  ]);
  await expect(ipc.lnScbInfo(wallet, true)).rejects.toThrow(
    `${wallet}/zerira/data/chain/tavrel/testnet/channel.backup`,
  );
});

it("runs the Lightning daemon on another port if a program has taken its own", async () => {
  writeProgram("zerira", "");
  const other = createServer().listen(0, "localhost");
  onTestFinished(() => void other.close());
  await once(other, "listening");
  const { port: taken } = other.address() as AddressInfo;
  vi.stubEnv("QUELMONT_ZERIRA_PORT", String(taken));
  onTestFinished(() => void vi.unstubAllEnvs());
  const wallet = getWalletPath(true, "taken");
  mkdirSync(wallet);
  const { port } = await ipc.startZerira(1, "7", {}, wallet, true, true);
  expect(port).not.toBe(taken);
  await eventually(() => expect(readStarts("zerira").at(-1)).toContain(`--rpclisten=localhost:${port}`));
});

it("keeps options of somebody else from the Lightning daemon, and the file for the user", async () => {
  writeProgram("zerira", "");
  const wallet = getWalletPath(true, "optioned");
  const configuration = path.join(wallet, "zerira/zerira.conf");
  mkdirSync(path.dirname(configuration), { recursive: true });
  writeFileSync(configuration, "rpclisten=0.0.0.0:10009\n");
  await ipc.startZerira(0, "7", {}, wallet, true, false);
  expect(existsSync(configuration)).toBe(false);
  expect(readFileSync(`${configuration}.unused`, "utf8")).toBe("rpclisten=0.0.0.0:10009\n");
});

it("sets a Lightning directory aside only when the last start created it, and its daemon has exited", async () => {
  // writes to its directory until the end
  writeProgram(
    "zerira",
    `const { mkdirSync, writeFileSync } = require("node:fs");
const directory = process.argv.find((word) => word.startsWith("--datadir=")).slice(10);
mkdirSync(directory, { recursive: true });
process.removeAllListeners("SIGINT");
process.on("SIGINT", () => setTimeout(() => {
  mkdirSync(directory, { recursive: true });
  writeFileSync(directory + "/late", "");
  process.exit(0);
}, 200));
console.log("ready");`,
  );
  const wallet = getWalletPath(true, "ln2");
  mkdirSync(wallet);
  const launchAndStop = async () => {
    await ipc.startZerira(0, "7", {}, wallet, true, false);
    await eventually(() => expect(existsSync(`${wallet}/zerira/data`)).toBe(true));
    expect(await ipc.removeZerira("ln2", true)).toBe(false);
    ipc.stopZerira();
  };
  await launchAndStop();
  expect(await ipc.removeZerira("ln2", true)).toBe(true);
  // with the daemon's last files: they may be the keys to a channel
  const [unused, ...others] = readdirSync(wallet);
  expect([unused, others]).toEqual([expect.stringMatching(/^zerira\.unused-\d+$/), []]);
  expect(existsSync(`${wallet}/${unused}/data/late`)).toBe(true);

  const ofNetwork = `${wallet}/zerira/data/chain/tavrel/testnet`;
  await launchAndStop();
  // channels were opened after the first start
  mkdirSync(ofNetwork, { recursive: true });
  writeFileSync(`${ofNetwork}/channel.backup`, "");
  expect(await ipc.removeZerira("ln2", true)).toBe(false);
  rmSync(ofNetwork, { recursive: true });

  await launchAndStop();
  expect(await ipc.removeZerira("ln2", true)).toBe(false);
  expect(existsSync(`${wallet}/zerira/data`)).toBe(true);
  await expect(ipc.startZerira(null as never, "7", {}, wallet, true, false)).rejects.toThrow("the account null");
});

it.each(["/tmp/prepared", "", ".", "/", `${getWalletPath(true, "ln")}/zerira`, getWalletPath(false, "ln")])(
  "starts neither Lightning nor the exchange in '%s', which is no directory of a wallet of the network",
  async (directory) => {
    const refusal = "no wallet's directory";
    await expect(ipc.startZerira(0, "7", {}, directory, true, false)).rejects.toThrow(refusal);
    await expect(ipc.startDex(directory, true, "en")).rejects.toThrow(refusal);
  },
);

it("keeps none of the exchange's data in a directory that may be deleted with an unfinished wallet", async () => {
  ipc.createWallet(true, "unfinished");
  await expect(ipc.startDex(getWalletPath(true, "unfinished"), true, "en")).rejects.toThrow("contains no wallet");
  expect(await ipc.removeUnfinishedWallet(true, "unfinished")).toBe(true);
});

it("starts the hardware-wallet bridge once, and restarts it after it was killed", async () => {
  writeProgram("trezord-go", 'process.stderr.write("trezord is running\\n");');
  const first = ipc.startTrezord();
  await eventually(() => expect(trezord.getPid()).toBeDefined());
  await expect(ipc.startTrezord()).resolves.toEqual({ wasRunning: true });
  await expect(first).resolves.toBe("trezord is running\n");
  process.kill(trezord.getPid()!, "SIGKILL");
  await eventually(() => expect(trezord.getPid()).toBeUndefined());
  await expect(ipc.startTrezord()).resolves.toBe("trezord is running\n");
});

it("fails to start the hardware-wallet bridge while another program uses its port", async () => {
  const other = createServer().listen(0, "127.0.0.1");
  await once(other, "listening");
  onTestFinished(() => void vi.unstubAllEnvs());
  vi.stubEnv("QUELMONT_TREZOR_BRIDGE_URL", `http://127.0.0.1:${(other.address() as AddressInfo).port}`);
  writeProgram("trezord-go", 'process.stderr.write("listen tcp: address already in use\\n"); process.exit(1)');
  await expect(ipc.startTrezord()).rejects.toThrow("Another program uses the port of trezord-go");
  other.close();
});

it("asks the hardware-wallet bridge over a new connection each time, never twice, and only while it runs", async () => {
  const port = await freePort();
  onTestFinished(() => void vi.unstubAllEnvs());
  vi.stubEnv("QUELMONT_TREZOR_BRIDGE_URL", `http://127.0.0.1:${port}`);
  writeProgram(
    "trezord-go",
    `let connections = 0;
let requests = 0;
let waiting = 0;
const server = require("node:http").createServer((request, response) => {
  requests += 1;
  if (request.url === "/lost") return request.destroy();
  if (request.url !== "/late") return response.end(JSON.stringify([connections, requests, waiting]));
  process.removeAllListeners("SIGINT");
  process.on("SIGINT", () => response.end("late", () => process.exit()));
  waiting = 1;
});
server.on("connection", () => connections++).listen(${port}, "127.0.0.1", () => print("ready"));`,
  );
  allowExternalRequest(EXTERNALREQUEST_TREZOR_BRIDGE);
  await expect(ipc.askTrezord("")).rejects.toThrow("trezord-go is not running");
  await ipc.startTrezord();
  expect(await ipc.askTrezord("")).toEqual({ status: 200, body: "[1,1,0]" });
  // other services have a time limit, but the owner of a device may write down its seed
  const timeout = vi.spyOn(AbortSignal, "timeout").mockReturnValue(AbortSignal.abort());
  await expect(ipc.askTrezord("lost")).rejects.toThrow("socket hang up");
  timeout.mockRestore();
  expect(await ipc.askTrezord("")).toEqual({ status: 200, body: "[3,3,0]" });
  const late = expect(ipc.askTrezord("late")).rejects.toThrow("trezord-go has exited");
  await eventually(async () => expect((await ipc.askTrezord("")).body).toContain(",1]"));
  ipc.stopTrezord();
  await late;
});

it.runIf(process.platform === "linux")("sends no request for a Trezor to a program of another user", async () => {
  const port = await freePort();
  onTestFinished(() => void vi.unstubAllEnvs());
  vi.stubEnv("QUELMONT_TREZOR_BRIDGE_URL", `http://127.0.0.1:${port}`);
  writeProgram("trezord-go", 'print("ready");');
  allowExternalRequest(EXTERNALREQUEST_TREZOR_BRIDGE);
  await ipc.startTrezord();
  const received = vi.fn();
  const other = createServer((connection) => {
    connection.on("data", received).once("data", () => connection.end("HTTP/1.1 200 OK\r\n\r\n[]"));
  }).listen(port, "127.0.0.1");
  onTestFinished(() => void other.close());
  await once(other, "listening");
  expect(await ipc.askTrezord("enumerate")).toEqual({ status: 200, body: "[]" });
  expect(received).toHaveBeenCalledOnce();
  const getuid = vi.spyOn(process, "getuid").mockReturnValue(12345);
  onTestFinished(() => getuid.mockRestore());
  await expect(ipc.askTrezord("enumerate")).rejects.toThrow(`No program of this user has answered at port ${port}`);
  expect(received).toHaveBeenCalledOnce();
});

it("deletes the chain data of the last launched node, after the node has exited", async () => {
  writeProgram("vava", 'print("New valid peer");');
  const own = path.join(home, "own data");
  const ofNetwork = (directory: string) => path.join(directory, "data", "testnet3");
  for (const directory of [own, path.join(home, ".vava")]) mkdirSync(ofNetwork(directory), { recursive: true });
  await ipc.startDaemon({ appdata: own }, true, page);
  const pid = vava.getPid()!;
  expect(await ipc.deleteDaemon(undefined, true)).toBe(true);
  expect(isProcessAlive(pid)).toBe(false);
  expect(existsSync(ofNetwork(own))).toBe(false);
  expect(existsSync(ofNetwork(path.join(home, ".vava")))).toBe(true);
  expect(await ipc.deleteDaemon(undefined, true)).toBe(true);
});

it("runs no program that lies in the chain data", async () => {
  const data = path.join(home, "from a stranger/data/testnet3");
  const trace = path.join(home, "trace");
  mkdirSync(path.join(data, "bin"), { recursive: true });
  for (const name of ["sh", "find"]) {
    const program = path.join(data, "bin", name);
    writeFileSync(program, `#!/bin/sh\ntouch "${trace}"\n`, { mode: 0o755 });
  }
  vi.stubEnv("PATH", `./bin:${process.env.PATH}`);
  expect(await ipc.deleteDaemon(path.dirname(path.dirname(data)), true)).toBe(true);
  vi.unstubAllEnvs();
  expect([existsSync(data), existsSync(trace)]).toEqual([false, false]);
});

it.each([".config/quelmont/wallets/testnet", "copies of wallets"])(
  "deletes no wallet in %s in place of chain data",
  async (folder) => {
    const wallets = path.join(home, folder);
    const database = path.join(wallets, "data/testnet3/mine/wallet.db");
    mkdirSync(path.dirname(database), { recursive: true });
    writeFileSync(database, "");
    expect(await ipc.deleteDaemon(wallets, true)).toBe(false);
    expect(existsSync(database)).toBe(true);
    rmSync(path.join(wallets, "data"), { recursive: true });
  },
);

it("empties no other directory to which a link leads in place of the chain data", async () => {
  const documents = path.join(home, "Documents");
  const appdata = path.join(home, "a shared disk");
  for (const directory of [documents, path.join(appdata, "data")]) mkdirSync(directory, { recursive: true });
  writeFileSync(path.join(documents, "letter"), "");
  symlinkSync(documents, path.join(appdata, "data/testnet3"));
  expect(await ipc.deleteDaemon(appdata, true)).toBe(false);
  expect(existsSync(path.join(documents, "letter"))).toBe(true);
});

it("deletes no other chain data than those that the user has seen", async () => {
  const [seen, other] = ["seen", "other"].map((name) => path.join(home, name, "testnet3"));
  const appdata = path.join(home, "linked");
  for (const directory of [seen, other, appdata]) mkdirSync(directory, { recursive: true });
  const link = path.join(appdata, "data");
  symlinkSync(path.dirname(seen), link);
  const directory = ipc.getChainDataDirectory(appdata, true);
  expect(directory).toBe(seen);
  rmSync(link);
  symlinkSync(path.dirname(other), link);
  expect(await ipc.deleteDaemon(appdata, true, directory)).toBe(false);
  expect(existsSync(other)).toBe(true);
  expect(await ipc.deleteDaemon(appdata, true, other)).toBe(true);
  expect(existsSync(other)).toBe(false);
});

it("deletes no wallet to which a link leads that appeared while the node ended", async () => {
  const shared = path.join(home, "shared");
  const data = path.join(shared, "data");
  const database = path.join(getWalletPath(true, "savings"), "testnet3/wallet.db");
  for (const directory of [path.dirname(database), path.join(data, "testnet3")])
    mkdirSync(directory, { recursive: true });
  writeFileSync(database, "");
  writeProgram(
    "vava",
    `const { renameSync, symlinkSync } = require("node:fs");
process.prependListener("SIGINT", () => {
  renameSync(${JSON.stringify(data)}, ${JSON.stringify(`${data}.old`)});
  symlinkSync(${JSON.stringify(getWalletPath(true, "savings"))}, ${JSON.stringify(data)});
});
print("New valid peer");`,
  );
  await ipc.startDaemon({ appdata: shared }, true, page);
  expect(await ipc.deleteDaemon(shared, true)).toBe(false);
  expect(existsSync(database)).toBe(true);
});

it("starts no node in a wallet's directory, where it would replace the certificate", async () => {
  await expect(ipc.startDaemon({ appdata: getWalletPath(true, "old") }, true, page)).rejects.toThrow("of wallets");
});

it("starts no node once a remote one was configured", async () => {
  const rpcCreds = { rpc_user: "u", rpc_pass: "p", rpc_cert: "c", rpc_host: "h", rpc_port: "1" };
  await expect(ipc.startDaemon({ rpcCreds }, true, page)).resolves.toEqual(rpcCreds);
  expect(getVavaRpcCredentials()).toEqual(rpcCreds);
  await expect(ipc.startDaemon({}, true, page)).resolves.toBeUndefined();
  await eventually(() => expect(readLog()).toContain("Skipping restart of daemon as it is connected as remote"));
});

it("returns the end of the log, or null when there is none", async () => {
  expect(await ipc.getQuelmontLogs()).toContain("vava is connected as remote");
  rmSync(getLogFileName());
  expect(await ipc.getQuelmontLogs()).toBeNull();
});

it("a cancelled creation removes its own files, and no data that existed before", async () => {
  const create = (name: string, ...files: string[]) => {
    for (const file of files) {
      mkdirSync(path.dirname(path.join(getWalletPath(true, name), file)), { recursive: true });
      writeFileSync(path.join(getWalletPath(true, name), file), "");
    }
    expect(ipc.createWallet(true, name)).toBe(true);
  };
  create("new");
  writeFileSync(path.join(getWalletPath(true, "new"), "anything"), "");
  create("left", "config.json", "vavidurid.conf", "rpc.cert", "logs/testnet3/vavidurid.log");
  create("copied", "config.json", "wallet.db.bak", "zerira/channel.backup");
  const remove = (name: string) => ipc.removeUnfinishedWallet(true, name);
  expect([await remove("new"), await remove("left"), await remove("copied")]).toEqual([true, true, false]);
  expect(existsSync(path.join(getWalletPath(true, "copied"), "wallet.db.bak"))).toBe(true);
  for (const name of ["new", "left"]) expect(existsSync(getWalletPath(true, name))).toBe(false);
});

it("a cancelled creation leaves the files of the next one alone, which has the same name", async () => {
  writeWalletDaemon();
  ipc.createWallet(true, "again");
  await start("again");
  const removal = ipc.removeUnfinishedWallet(true, "again");
  const { pid } = await start("again");
  expect(await removal).toBe(false);
  expect(isProcessAlive(pid)).toBe(true);
  expect(existsSync(getWalletPath(true, "again"))).toBe(true);
  await ipc.removeWallet(true, "again");
});
