/*
 * Runs the exchange's code against a small C library that is compiled into a temporary home, so
 * calls pass through the real binding and the page is served on its real port. The tests share the
 * working directory, the port and the one exchange that `dex.ts` keeps in a module variable. Each
 * test therefore ends with `closeDex`, and wallets with different path endings keep their state
 * apart. Without a C compiler both groups are skipped.
 */
import { execFileSync, spawnSync } from "node:child_process";
import { mkdirSync, writeFileSync } from "node:fs";
import { createServer } from "node:net";
import path from "node:path";
import { afterAll, afterEach, beforeAll, describe, expect, it } from "vitest";
import { eventually } from "#test/eventually.ts";
import { lockExchangePort } from "#test/harness/ports.ts";
import { createTestHome } from "#test/mainProcess/testHome.ts";
import { closeDex, DEX_LOCALPAGE, GetDexPID } from "./dex.ts";
import * as ipc from "./ipc.ts";
import { __pingDex, callDEX } from "./libtradec.ts";
import { createLogger } from "./logging.ts";

/**
 * `spawnSync` doesn't throw when the program is missing, but reports it in `error`.
 */
const hasCompiler = !spawnSync("cc", ["--version"]).error;
if (!hasCompiler) console.warn("The exchange is NOT tested: this machine has no C compiler (cc) for its stand-in.");

const { home, bin, readLog, remove } = createTestHome();
createLogger();

const compileStandIn = () => {
  // Resolved before `chdir`, since the relative path would otherwise lead into the temporary home.
  const source = path.resolve("simnet/tradec/tradec.c");
  // the library is looked for below the working directory
  process.chdir(home);
  mkdirSync("modules/dex/libtradec", { recursive: true });
  execFileSync("cc", ["-shared", "-fPIC", "-pthread", "-o", "modules/dex/libtradec/libtradec.so", source]);
  mkdirSync(path.join(bin, "site"));
  writeFileSync(path.join(bin, "site", "index.html"), "the exchange");
};
if (hasCompiler) compileStandIn();

const wallet = path.join(home, "wallet");

// The page's port is fixed, so the lock has up to five minutes to be obtained before the tests
// begin.
beforeAll(lockExchangePort, 300_000);
afterEach(() => closeDex());
// Leaves the temporary home first, because the process would otherwise stand in a directory that
// is being deleted.
afterAll(() => {
  process.chdir("/");
  remove();
});

describe.skipIf(!hasCompiler)("the library", () => {
  it("gets one call at a time, in order, without holding up anything else", async () => {
    const order: unknown[] = [];
    // Run side by side, the calls would finish as 1, 50, 200. The order 200, 1, 50 shows that each
    // waits for the one before.
    const calls = [200, 1, 50].map((ms) => callDEX("__wait", ms).then((answer) => order.push(answer)));
    let turns = 0;
    const timer = setInterval(() => turns++, 10);
    await Promise.all(calls);
    clearInterval(timer);
    expect(order).toEqual([200, 1, 50]);
    // The calls take about 250 ms together, enough for some 25 ticks of the timer. A call that
    // blocked the main thread would leave hardly any.
    expect(turns).toBeGreaterThan(5);
  });

  it("hands on replies, and failures by their text", async () => {
    await expect(__pingDex("__pong é")).resolves.toEqual({ params: "__pong é" });
    await expect(callDEX("User", {})).rejects.toThrow(/^the core is not running$/);
    await ipc.startDex(`${wallet}0`, true, "en");
    await expect(callDEX("Logout", {})).resolves.toBeNull();
    await callDEX("Init", { pass: "p" });
    await expect(callDEX("Nonsense", { pass: "p" })).rejects.toThrow(/^unknown function Nonsense$/);
  });

  it("may answer with more than there is room for", async () => {
    const failure = await callDEX("__fill", 600_000).catch((error: Error) => error.message);
    expect(failure).toHaveLength(500_000);
  });
});

describe.skipIf(!hasCompiler)("the exchange", () => {
  const readPage = async () => (await fetch(`http://${DEX_LOCALPAGE}/`)).text();

  it("runs for one wallet from its start to its stop", async () => {
    await expect(ipc.loginDex("secret")).resolves.toBe(false);
    // Neither start waits for the other: the second finds an entry with the same target and shares
    // its promise, so the library gets one `startCore`.
    await Promise.all([ipc.startDex(wallet, true, "en"), ipc.startDex(wallet, true, "en")]);
    await expect(ipc.startDex(wallet, true, "en")).resolves.toBe("127.0.0.1:5760");
    expect(await readPage()).toBe("the exchange");

    await expect(ipc.checkInitDex()).resolves.toBe(false);
    await ipc.initDex("secret");
    await expect(ipc.loginDex("wrong")).rejects.toThrow("incorrect password");
    const seed = await ipc.exportSeed("secret");
    expect(seed).toMatch(/^[\w+/]+=*$/);

    // another wallet has an exchange of its own
    await ipc.startDex(`${wallet}2`, true, "en");
    await expect(ipc.checkInitDex()).resolves.toBe(false);
    // Going back shuts down the second wallet's exchange. The first is still initialized because
    // its database lies below its own wallet directory.
    await ipc.startDex(wallet, true, "en");
    await expect(ipc.checkInitDex()).resolves.toBe(true);

    await expect(ipc.stopDex()).resolves.toBe(true);
    expect(GetDexPID()).toBeNull();
    await expect(readPage()).rejects.toThrow();
    await expect(ipc.getDexLogs(wallet)).resolves.toContain("[INF] CORE: shut down");

    await eventually(() => expect(readLog()).toContain("error login dex: Error: incorrect password"));
    expect(readLog()).not.toMatch(new RegExp(`secret|wrong|${seed}`));
  });

  it("takes a wallet it knows already as a change of its settings", async () => {
    await ipc.startDex(`${wallet}3`, true, "en");
    await ipc.initDex("secret");
    const create = (assetID: number, rpcListen = "127.0.0.1:7") =>
      ipc.createWalletDex(assetID, "rpc", "", "secret", "dex", "u", "p", rpcListen, "/rpc.cert");
    await create(42);
    // The second `CreateWallet` fails because the wallet exists, and `createDexWallet` then sends
    // `UpdateWallet`, whose answer is null.
    await expect(create(42)).resolves.toBeNull();
    await expect(ipc.userDex()).resolves.toMatchObject({ assets: { 42: { wallet: { running: true } } } });
    // Without a colon there is no port, so this is rejected before the library is called.
    await expect(create(0, "nowhere")).rejects.toThrow("error: rpclisten malformed for btc");
    await expect(create(2)).rejects.toThrow("error: unsupported asset for DEX 2");
  });

  it("shuts its core down when its page can't be served, and starts again later", async () => {
    const [host, port] = DEX_LOCALPAGE.split(":");
    // Holding the port lets `startCore` succeed and `startServer` fail, the case in which the core
    // has to be shut down again.
    const other = createServer();
    await new Promise<void>((resolve) => other.listen(Number(port), host, resolve));
    await expect(ipc.startDex(wallet, true, "en")).rejects.toThrow("the address is in use");
    expect(GetDexPID()).toBeNull();
    await new Promise((resolve) => other.close(resolve));
    await expect(ipc.startDex(wallet, true, "en")).resolves.toBe(DEX_LOCALPAGE);
  });

  it("can be stopped while it starts", async () => {
    // Not awaited, so that the stop arrives in the middle of the start. `closeDex` waits for the
    // start to settle before it sends `shutdown`, which is why `start` still resolves although
    // nothing runs afterwards.
    const start = ipc.startDex(wallet, true, "en");
    await ipc.stopDex();
    await start;
    expect(GetDexPID()).toBeNull();
    await expect(callDEX("User", {})).rejects.toThrow("the core is not running");
  });
});
