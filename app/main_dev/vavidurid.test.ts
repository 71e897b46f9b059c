/*
 * Starts wallets through `launchVAVIdurid` with scripts in place of the `vavidurid` daemon. A
 * script reports its address, and if needed a certificate, as binary messages on file descriptor
 * 4, and the tests check the resulting port, PID, arguments, log and window messages. One daemon
 * is supervised for the whole module, so a hook stops it after each test. The program options are
 * shared as well, and tests that change them set them back.
 */
import { mkdirSync } from "node:fs";
import { afterAll, afterEach, beforeEach, expect, it, vi } from "vitest";
import { getWalletCfg } from "#app/config/index.ts";
import { eventually } from "#test/eventually.ts";
import { createTestHome } from "#test/mainProcess/testHome.ts";
import { getSpendableCoins } from "./child.ts";
import { isProcessAlive } from "./isProcessAlive.ts";
import { findFreePort } from "./localPort.ts";
import { createLogger, GetVaviduridLogs } from "./logging.ts";
import { getWalletPath } from "./paths.ts";
import { setProgramOptions } from "./programOptions.ts";
import { closeTAVW } from "./stopPrograms.ts";
import {
  GetTavwPID,
  GetTavwPort,
  getVaviduridGrpcKeyCert,
  launchVAVIdurid,
  vavidurid,
  type WalletLaunch,
} from "./vavidurid.ts";

const { bin, writeProgram, readStarts, readLog, remove } = createTestHome();
createLogger();

const send = vi.fn();
const mainWindow = { webContents: { send }, showAlert: vi.fn(), close: vi.fn() };

/**
 * The folder is created first, so the launch finds an existing wallet. Its network defaults to
 * testnet just as in the returned object, and a different default in one of them would put the
 * folder in the wrong place.
 */
const wallet = (walletName: string, more: Partial<WalletLaunch> = {}): WalletLaunch => {
  mkdirSync(getWalletPath(more.testnet ?? true, walletName), { recursive: true });
  return { mainWindow, daemonIsAdvanced: false, testnet: true, walletName, rpc: {}, ...more };
};

beforeEach(() => {
  send.mockClear();
  mainWindow.showAlert.mockResolvedValue(undefined);
});
// The next test must not begin while this daemon is still exiting, or its launch would have to
// wait for, or share, the old one.
afterEach(async () => {
  closeTAVW();
  await vavidurid.stopped();
});
afterAll(remove);

/** A fake daemon, whose messages are built by `frame` and sent by `send`. */
const writeDaemon = (lines: string) =>
  writeProgram(
    "vavidurid",
    `const messages = require("node:fs").createWriteStream("", { fd: 4 });
const frame = (name, payload) => {
  const length = Buffer.alloc(4);
  length.writeUInt32LE(Buffer.byteLength(payload));
  return Buffer.concat([Buffer.from([1, name.length]), Buffer.from(name), length, Buffer.from(payload)]);
};
const send = (...bytes) => messages.write(Buffer.concat(bytes));
${lines}`,
  );

/**
 * A message is a version byte, the name's length and the name, then four bytes with the payload's
 * length and the payload. This one has 1 + 1 + 12 + 4 + 15 = 33 bytes. Nothing really listens at
 * the address.
 */
const listening = 'send(frame("grpclistener", "127.0.0.1:53211"));';

// The payload `[::1]:53211` has 11 bytes, so cutting off the last 14 splits the length field in
// front of it after its first byte. The decoder has to keep the incomplete rest until more
// arrives, pass over the unknown message `other`, and find the port behind an address that
// contains colons itself.
it("resolves with its port, and keeps the client certificate that it issued", async () => {
  writeDaemon(`const both = Buffer.concat([frame("other", "x"), frame("issuedclientcertificate", "PEM"), frame("grpclistener", "[::1]:53211")]);
send(both.subarray(0, both.length - 14));
setTimeout(() => send(both.subarray(both.length - 14)), 50);`);
  const { pid, port } = await launchVAVIdurid(wallet("one"));
  expect(port).toBe("53211");
  expect([GetTavwPID(), GetTavwPort()]).toEqual([pid, port]);
  expect(Buffer.from(getVaviduridGrpcKeyCert()!).toString()).toBe("PEM");
});

it("gets its arguments in order, and the log contains none of the secret ones", async () => {
  writeDaemon(listening);
  // The quotes keep two words in one argument, and the secrets come in both forms, after an equals
  // sign and as a separate argument.
  const extraWalletArgs = '--label="two words" --pass=hidden1 --walletpass hidden2';
  setProgramOptions({ isDebug: false, customBinPath: bin, extraWalletArgs });
  const port = await findFreePort(0);
  const rpc = { rpcUser: "hidden3", rpcPass: "hidden4", rpcListen: `127.0.0.1:${port}`, rpcCert: "/c" };
  // The gap limit of 3000 is above the maximum and arrives as 1000.
  await launchVAVIdurid(wallet("args", { rpc, gapLimit: 3000, disableCoinTypeUpgrades: true, isMixing: true }));
  // The options are set back before the assertions, so that a failing one does not pass the extra
  // arguments on to later tests.
  setProgramOptions({ isDebug: false, customBinPath: bin });
  expect(readStarts("vavidurid").at(-1)).toEqual([
    "",
    "--disablecointypeupgrades",
    "--gaplimit=1000",
    "--issueclientcert",
    "--mixing",
    "--mixchange",
    "--rpclistenerevents",
    "--pipetx=4",
    "--label=two words",
    "--pass=hidden1",
    "--walletpass",
    "hidden2",
    `--rpclisten=127.0.0.1:${port}`,
    "--rpccert=/c",
  ]);
  await eventually(() => expect(readLog()).toContain("--label=two words,--pass=***,--walletpass,***"));
  // The RPC user and password are not among the arguments at all, while the two wallet secrets
  // are, and have to be masked.
  expect(readLog()).not.toMatch(/hidden|127.0.0.1:1\b/);
});

it("starts an existing wallet with the settings that were chosen when it was created", async () => {
  writeDaemon(listening);
  const launch = wallet("stored");
  const config = getWalletCfg(true, "stored");
  // The launch itself names neither setting, so both arguments can come only from this stored
  // configuration.
  config.set("gaplimit", 40);
  config.set("disable_coin_type_upgrades", true);
  await launchVAVIdurid(launch);
  expect(readStarts("vavidurid").at(-1)).toEqual(
    expect.arrayContaining(["--disablecointypeupgrades", "--gaplimit=40"]),
  );
});

it("serves one wallet: another wallet gets a new daemon after the first one's exit", async () => {
  writeDaemon(listening);
  const [first, same] = await Promise.all([launchVAVIdurid(wallet("a")), launchVAVIdurid(wallet("a"))]);
  expect(same).toEqual(first);

  // The launch for `b` still waits for the first daemon's exit when `c` replaces it, so `b` is
  // rejected without a start. The expectation is attached now because the rejection may come while
  // `c` is being awaited.
  const overtaken = expect(launchVAVIdurid(wallet("b"))).rejects.toThrow("tavwallet was stopped before it started");
  // The callback checks, at the moment it is called, that the first daemon is already gone.
  const third = await launchVAVIdurid(wallet("c"), () => expect(isProcessAlive(first.pid)).toBe(false));
  await overtaken;
  expect(third.pid).not.toBe(first.pid);
});

it("can spend real coins until it has exited", async () => {
  writeDaemon(listening);
  await launchVAVIdurid(wallet("savings", { testnet: false }));
  // Not awaited, since the next line needs the moment in which the mainnet daemon is still being
  // stopped. Until its exit real coins can be spent, whatever was requested next.
  const next = launchVAVIdurid(wallet("trial"));
  expect(getSpendableCoins()).toBe("mainnet");
  await next;
  expect(getSpendableCoins()).toBe("testnet");
});

it("is restarted after it was killed from outside", async () => {
  writeDaemon(`print("1 [ERR] TAVW: out of luck\\n"); ${listening}`);
  const { pid } = await launchVAVIdurid(wallet("killed"));
  process.kill(pid, "SIGKILL");
  // The error line printed earlier is reported as the reason, rather than the signal. The flag is
  // `false` for the wallet, where the node's messages have `true`.
  await eventually(() => expect(send).toHaveBeenCalledWith("error-received", false, "[ERR] TAVW: out of luck"));
  // An old port or certificate would lead callers to a daemon that no longer exists, so they go
  // together with the PID.
  expect([GetTavwPID(), GetTavwPort(), getVaviduridGrpcKeyCert()]).toEqual([undefined, undefined, undefined]);
  expect(GetVaviduridLogs()).toHaveLength(0);
  expect((await launchVAVIdurid(wallet("killed"))).pid).not.toBe(pid);
});

it("reports no exit in advanced mode, but rejects its start", async () => {
  writeDaemon('print("last words"); setTimeout(() => process.exit(1), 20);');
  await expect(launchVAVIdurid(wallet("quiet", { daemonIsAdvanced: true }))).rejects.toThrow("exited with code 1");
  expect(send).not.toHaveBeenCalled();
  // The output remains readable after this exit, whereas the test of the killed daemon expects it
  // to be emptied.
  expect(GetVaviduridLogs().toString()).toBe("last words");
});

// An exit with code 0 is still a failure if no port was reported. The line break after the second
// address keeps it from matching, even though a port can be seen in it. The third script sends 2
// as the version byte, where `frame` writes 1.
it.each([
  { name: "exits before it has a port", lines: "process.exit(0);", error: "tavwallet exited before it was ready" },
  {
    name: "reports an address without a port",
    lines: 'send(frame("grpclistener", "127.0.0.1:53211\\n"));',
    error: "vavidurid gRPC port not found",
  },
  {
    name: "speaks another version",
    lines: "send(Buffer.from([2, 0]));",
    error: "Wrong protocol version when decoding IPC data",
  },
])("rejects the start when the daemon $name, and leaves no process behind", async ({ lines, error }) => {
  writeDaemon(lines);
  await expect(launchVAVIdurid(wallet("broken"))).rejects.toThrow(error);
  // The last two scripts do not exit by themselves, so this would not settle if the failed start
  // left them running. The launch below then shows that the same wallet can be started again.
  await vavidurid.stopped();
  writeDaemon(listening);
  await expect(launchVAVIdurid(wallet("broken"))).resolves.toHaveProperty("port", "53211");
});

it("shows a start error in the window, then closes the window", async () => {
  writeProgram("vavidurid", "");
  const { chmodSync } = await import("node:fs");
  // Without the executable bit the file is found, but the system refuses to run it, so the error
  // comes from `spawn` and not from the search for the program.
  chmodSync(`${bin}/vavidurid`, 0o644);
  await expect(launchVAVIdurid(wallet("unrunnable"))).rejects.toThrow("EACCES");
  const text = `Error running tavwallet.  Check logs and restart! Error: spawn ${bin}/vavidurid EACCES`;
  expect(mainWindow.showAlert).toHaveBeenCalledWith(text);
  await eventually(() => expect(mainWindow.close).toHaveBeenCalledOnce());
  expect(GetTavwPID()).toBeUndefined();
});

it("shows a start error that is thrown synchronously, too", async () => {
  writeDaemon(listening);
  // Node refuses an argument with a null byte by throwing from `spawn` itself, instead of
  // reporting an error on the child process later. Both ways must end in the same alert.
  setProgramOptions({ isDebug: false, customBinPath: bin, extraWalletArgs: "--label=a\0b" });
  await expect(launchVAVIdurid(wallet("odd"))).rejects.toThrow("without null bytes");
  // Set back before the last launch, which must succeed for the same wallet after the failed
  // attempt.
  setProgramOptions({ isDebug: false, customBinPath: bin });
  expect(mainWindow.showAlert).toHaveBeenCalledWith(expect.stringContaining("without null bytes"));
  await expect(launchVAVIdurid(wallet("odd"))).resolves.toHaveProperty("port", "53211");
});
