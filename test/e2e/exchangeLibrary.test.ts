/** Starts, uses and stops the exchange library without a window, with the simulated library. */
import { mkdirSync, writeFileSync } from "node:fs";
import { createServer } from "node:net";
import path from "node:path";
import { text } from "node:stream/consumers";
import { afterAll, afterEach, beforeAll, describe, expect, it, onTestFinished, vi } from "vitest";
import { closeDex, connectToExchange, DEX_LOCALPAGE, GetDexPID } from "#app/main_dev/dex.ts";
import * as ipc from "#app/main_dev/ipc.ts";
import { __pingDex, callDEX } from "#app/main_dev/libtradec.ts";
import { createLogger } from "#app/main_dev/logging.ts";
import { getWalletPath } from "#app/main_dev/paths.ts";
import { setProgramOptions } from "#app/main_dev/programOptions.ts";
import { eventually } from "#test/eventually.ts";
import { exchangeLibrary, hasExchange } from "#test/harness/exchange.ts";
import { freePort, lockExchangePort } from "#test/harness/ports.ts";
import { createTestHome } from "#test/mainProcess/testHome.ts";
import { openTestNetwork, passphrase, type TestNetwork } from "#test/simnet/testNetwork.ts";

const programs = path.resolve("build/simnet");

const { readLog, remove } = createTestHome();
setProgramOptions({ isDebug: false, customBinPath: programs });
createLogger();
const wallet = getWalletPath(true, "wallet");
// Three wallets keep their exchanges apart: one test switches between the first two, and the
// registration test has the third to itself, so it can initialize an exchange that no other test
// has touched.
for (const directory of [wallet, `${wallet}2`, `${wallet}3`]) {
  mkdirSync(path.join(directory, "testnet3"), { recursive: true });
  writeFileSync(path.join(directory, "testnet3/wallet.db"), "");
}

let network: TestNetwork;
beforeAll(async () => {
  network = await openTestNetwork();
  // The directory is known only once the network is open, and both variables must be set before a
  // test first starts the library.
  process.env.QUELMONT_SIMNET = network.directory;
  process.env.QUELMONT_LIBTRADEC = exchangeLibrary;
  // Vitest waits for the returned promise, so no test starts before the port is locked.
  return lockExchangePort();
}, 900_000);
// Each test finds the library stopped, even if the one before left it running. Some rely on this,
// expecting "the core is not running" before they start it.
afterEach(() => closeDex());
afterAll(async () => {
  await network.close();
  remove();
});

describe.skipIf(!hasExchange)("the library", () => {
  it("receives one call at a time, in order, without blocking anything else", async () => {
    await ipc.startDex(wallet, true, "en");
    // Only the first call is delayed, so the second would overtake it if both ran at once. In 300
    // ms a timer of 10 ms can fire about 30 times; more than 5 shows that the event loop kept
    // running, with room for a slow machine.
    await network.control.delayNext({ program: "tradec", call: "User" }, 300);
    const order: string[] = [];
    let turns = 0;
    const timer = setInterval(() => turns++, 10);
    await Promise.all(["User", "IsInitialized"].map((name) => callDEX(name, {}).then(() => order.push(name))));
    clearInterval(timer);
    expect(order).toEqual(["User", "IsInitialized"]);
    expect(turns).toBeGreaterThan(5);
  });

  it("returns replies, and rejects with the text of an error", async () => {
    // This works before anything is started, and the accented letter shows that text beyond ASCII
    // survives both directions.
    await expect(__pingDex("__pong é")).resolves.toEqual({ params: "__pong é" });
    await expect(callDEX("User", {})).rejects.toThrow(/^the core is not running$/);
    await ipc.startDex(wallet, true, "en");
    await expect(callDEX("Nonsense", {})).rejects.toThrow(/^unknown function Nonsense$/);
  });

  it("may send a reply that exceeds the buffer", async () => {
    await ipc.startDex(wallet, true, "en");
    // The error repeats the unknown name of 600,000 characters and so exceeds the limit; it
    // arrives cut to 500,000. The next call must still get its own reply.
    const failure = await callDEX("x".repeat(600_000), {}).catch((error: Error) => error.message);
    expect(failure).toHaveLength(500_000);
    await expect(callDEX("IsInitialized", {})).resolves.toBe(false);
  });
});

describe.skipIf(!hasExchange)("the exchange", () => {
  const readPage = async () => (await fetch(`http://${DEX_LOCALPAGE}/`)).text();

  it("runs for one wallet from start to stop", async () => {
    // Without a running exchange, a login gives false instead of an error.
    await expect(ipc.loginDex("secret")).resolves.toBe(false);
    // Two starts at once must both succeed, and a third for the same wallet just returns the
    // address.
    await Promise.all([ipc.startDex(wallet, true, "en"), ipc.startDex(wallet, true, "en")]);
    await expect(ipc.startDex(wallet, true, "en")).resolves.toBe("127.0.0.1:5760");
    expect(await readPage()).toContain("<title>Exchange</title>");

    await expect(ipc.checkInitDex()).resolves.toBe(false);
    await ipc.initDex("secret");
    await expect(ipc.loginDex("wrong")).rejects.toThrow("incorrect password");
    const seed = await ipc.exportSeed("secret");
    expect(seed).toMatch(/^[\w+/]+=*$/);

    // another wallet has its own exchange
    await ipc.startDex(`${wallet}2`, true, "en");
    await expect(ipc.checkInitDex()).resolves.toBe(false);
    await ipc.startDex(wallet, true, "en");
    await expect(ipc.checkInitDex()).resolves.toBe(true);

    await expect(ipc.stopDex()).resolves.toBe(true);
    expect(GetDexPID()).toBeNull();
    await expect(readPage()).rejects.toThrow();
    await expect(ipc.getDexLogs(wallet)).resolves.toContain("[INF] CORE: shut down");

    // The failed login must have reached the log before the absence of secrets is checked, or the
    // check could pass on a log that is still incomplete.
    await eventually(() => expect(readLog()).toContain("error login dex: Error: incorrect password"));
    expect(readLog()).not.toMatch(new RegExp(`secret|wrong|${seed}`));
  });

  it("is reached only while it runs", async () => {
    await ipc.startDex(wallet, true, "en");
    const connection = await connectToExchange();
    // "Connection: close" makes the server end the stream after its answer; reading the whole text
    // would otherwise keep waiting.
    connection.write(`GET / HTTP/1.1\r\nHost: ${DEX_LOCALPAGE}\r\nConnection: close\r\n\r\n`);
    expect(await text(connection)).toContain("<title>Exchange</title>");

    // The shutdown takes a second, during which the library still exists. Connecting must be
    // refused from the moment stopping begins, not only when it is complete.
    await network.control.delayNext({ program: "tradec", call: "shutdown" }, 1000);
    const stopped = ipc.stopDex();
    await expect(connectToExchange()).rejects.toThrow("The exchange is not running");
    await stopped;
  });

  it.runIf(process.platform === "linux")("can't be replaced by a program of another user", async () => {
    await ipc.startDex(wallet, true, "en");
    // Only this process believes in the other user number. The port still belongs to the real
    // user, so the two no longer agree.
    const getuid = vi.spyOn(process, "getuid").mockReturnValue(12345);
    onTestFinished(() => getuid.mockRestore());
    await expect(connectToExchange()).rejects.toThrow("No program of this user has answered at port 5760");
  });

  it("treats the registration of a known wallet as a change of its settings", async () => {
    const listen = `127.0.0.1:${await freePort()}`;
    const { appdata } = await network.create("trading", 1, { listen, username: "u", password: "p" });
    await ipc.startDex(`${wallet}3`, true, "en");
    await ipc.initDex("secret");
    const create = (assetID: number, rpcListen = listen) =>
      ipc.createWalletDex(
        assetID,
        "vaviduridRPC",
        `${passphrase}`,
        "secret",
        "default",
        "u",
        "p",
        rpcListen,
        path.join(appdata, "rpc.cert"),
      );
    await create(42);
    // The second registration of the same asset resolves with null instead of failing. The calls
    // below vary one argument each, the asset or the address, to reach the different errors.
    await expect(create(42)).resolves.toBeNull();
    await expect(ipc.userDex()).resolves.toMatchObject({ assets: { 42: { wallet: { running: true } } } });
    await expect(create(0, "nowhere")).rejects.toThrow("error: rpclisten malformed for btc");
    await expect(create(42, "example.org:9110")).rejects.toThrow("no port of this machine");
    await expect(create(2)).rejects.toThrow("error: unsupported asset for DEX 2");
  });

  it("shuts down the library when its page can't be served, and can be started again", async () => {
    const [host, port] = DEX_LOCALPAGE.split(":");
    const other = createServer();
    await new Promise<void>((resolve) => other.listen(Number(port), host, resolve));
    await expect(ipc.startDex(wallet, true, "en")).rejects.toThrow("address already in use");
    expect(GetDexPID()).toBeNull();
    // The port must be free before the second attempt, which shows that the failed start left
    // nothing behind that prevents another.
    await new Promise((resolve) => other.close(resolve));
    await expect(ipc.startDex(wallet, true, "en")).resolves.toBe(DEX_LOCALPAGE);
  });

  it("can be stopped while it is starting", async () => {
    // The start is deliberately not awaited before stopping. It must still resolve, and the
    // library must not be running afterwards.
    const start = ipc.startDex(wallet, true, "en");
    await ipc.stopDex();
    await start;
    expect(GetDexPID()).toBeNull();
    await expect(callDEX("User", {})).rejects.toThrow("the core is not running");
  });
});
