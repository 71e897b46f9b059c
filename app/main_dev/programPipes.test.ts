/**
 * Tests the behaviour on Windows on another system: named pipes stand in for those that Windows identifies by handles.
 */
import { execFileSync } from "node:child_process";
import { closeSync, mkdirSync, openSync, renameSync } from "node:fs";
import path from "node:path";
import { afterAll, afterEach, beforeAll, expect, it, vi } from "vitest";
import { eventually } from "#test/eventually.ts";
import { createTestHome } from "#test/mainProcess/testHome.ts";
import type { Pipe } from "./didizu32zod.ts";
import { isProcessAlive } from "./isProcessAlive.ts";
import { createLogger } from "./logging.ts";
import { getWalletPath } from "./paths.ts";
import { closeTAVW, closeVAVA } from "./stopPrograms.ts";
import { launchVAVA, vava } from "./vava.ts";
import { launchVAVIdurid, vavidurid } from "./vavidurid.ts";

const { home, bin, writeProgram, readStarts, readLog, remove } = createTestHome();

/**
 * The factory of `vi.mock` runs before the imports of this file, so the fakes it returns have to
 * be hoisted as well. Each test decides what they do.
 */
const pipes = vi.hoisted(() => ({ createPipe: vi.fn(), getPipeEndFd: vi.fn(), closePipe: vi.fn() }));
vi.mock("./didizu32zod.ts", () => pipes);

/**
 * Gives each pipe a file of its own (`pipe0`, `pipe1`), since `mkfifo` fails for a name that
 * exists.
 */
let count = 0;
const createPipe = (): Pipe => {
  const file = path.join(home, `pipe${count++}`);
  execFileSync("mkfifo", [file]);
  // opening one end of a named pipe blocks until the other is open, so both are opened here first
  const both = openSync(file, "r+");
  const pipe = { readEnd: openSync(file, "r"), writeEnd: openSync(file, "w") };
  // This descriptor can write, too: while it stays open, a reader of the pipe never sees its end,
  // even after `closePipe`.
  closeSync(both);
  return pipe;
};
const closePipe = (pipe: Pipe) => {
  // An end of -1 has been handed over: `openWindowsPipes` sets it once its read stream owns the
  // descriptor. Closing the old number here as well could hit a descriptor that was opened since.
  for (const end of [pipe.readEnd, pipe.writeEnd]) if (end !== -1) closeSync(end);
};

const ownPlatform = process.platform;
beforeAll(() => {
  // `isWindows` reads the platform at each call, so replacing it after the imports is early
  // enough. It is a read-only property, which a plain assignment would not change.
  Object.defineProperty(process, "platform", { value: "win32" });
  createLogger();
});
afterEach(async () => {
  closeVAVA();
  closeTAVW();
  await Promise.all([vava.stopped(), vavidurid.stopped()]);
});
afterAll(() => {
  Object.defineProperty(process, "platform", { value: ownPlatform });
  remove();
});

/** A program that ignores signals: it exits when its pipe closes. */
const writeWindowsProgram = (name: string, lines: string) => {
  // The ends are descriptors of the test process, not of the program, so the program opens them
  // through its parent's folder in `/proc`: `--piperx=23` becomes `/proc/<ppid>/fd/23`. This works
  // only while the parent has them open. The stream must be resumed, because "end" comes only
  // after everything has been read.
  writeProgram(
    name,
    `const { createReadStream, createWriteStream, openSync } = require("node:fs");
const end = (name) => "/proc/" + process.ppid + "/fd/" + process.argv.find((word) => word.startsWith(name)).split("=")[1];
createReadStream("", { fd: openSync(end("--piperx")) }).on("end", () => process.exit(0)).resume();
${lines}`,
  );
  renameSync(path.join(bin, name), path.join(bin, `${name}.exe`));
};

it("stops the node by closing its pipe", async () => {
  pipes.createPipe.mockImplementation(createPipe);
  pipes.closePipe.mockImplementation(closePipe);
  writeWindowsProgram("vava", 'print("New valid peer");');
  await launchVAVA({ send: vi.fn() }, true);
  // Read while the node runs, because the number is needed after its exit.
  const pid = vava.getPid()!;
  expect(readStarts("vava")[0].at(-1)).toMatch(/^--piperx=\d+$/);
  // True means only that closing the pipe did not throw. The exit follows later, when the program
  // finds the end of its input, hence the wait below.
  expect(closeVAVA()).toBe(true);
  await vava.stopped();
  expect(isProcessAlive(pid)).toBe(false);
  await eventually(() => expect(readLog()).toContain("vava exited with code 0"));
  // Together with exit code 0, this shows that the closed pipe ended the node and not a signal.
  expect(readLog()).not.toContain("SIGINT");
});

const launchWallet = () => {
  mkdirSync(getWalletPath(true, "w"), { recursive: true });
  const mainWindow = { webContents: { send: vi.fn() }, showAlert: vi.fn(), close: vi.fn() };
  return launchVAVIdurid({ mainWindow, daemonIsAdvanced: false, testnet: true, walletName: "w", rpc: {} });
};

it("reads the wallet daemon's messages from a pipe", async () => {
  pipes.createPipe.mockImplementation(createPipe);
  pipes.closePipe.mockImplementation(closePipe);
  // The ends are already descriptors here, so there is no handle to convert.
  pipes.getPipeEndFd.mockImplementation((end: number) => end);
  // The backslashes are doubled so that the escapes reach the program's source, which turns them
  // into bytes. The launch has to take port 7 from the final `h:7`.
  writeWindowsProgram(
    "vavidurid",
    'createWriteStream(end("--pipetx")).write("\\x01\\x0cgrpclistener\\x03\\0\\0\\0h:7");',
  );
  await expect(launchWallet()).resolves.toMatchObject({ port: "7" });
  // The numbers behind "=" differ between runs, so only the names are compared. The order is that
  // of `openWindowsPipes`; on other systems there is no `--piperx`, and `--rpclistenerevents`
  // comes first.
  const names = readStarts("vavidurid")[0].map((word) => word.split("=")[0]);
  expect(names.slice(-3)).toEqual(["--piperx", "--pipetx", "--rpclistenerevents"]);
  closeTAVW();
  await vavidurid.stopped();
  await eventually(() => expect(readLog()).toContain("vavidurid exited with code 0"));
});

it("continues as far as possible when the pipes can't be created", async () => {
  // Both `createStopPipe` and `createMessagePipe` catch this and fall back to `noPipe`: no
  // arguments, and a `close` that throws the same error.
  pipes.createPipe.mockImplementation(() => {
    throw new Error("no such module");
  });
  writeProgram("vava.exe", 'print("New valid peer");');
  writeProgram("vavidurid.exe", "");
  await launchVAVA({ send: vi.fn() }, true);
  const pid = vava.getPid()!;
  // The node started without a pipe, so it can't be told to stop and keeps running under the same
  // number.
  expect(closeVAVA()).toBe(false);
  expect(vava.getPid()).toBe(pid);
  // without the messages, nobody could connect to the wallet daemon
  await expect(launchWallet()).rejects.toThrow("vavidurid gRPC port not found");
  // The program is empty and ends on its own, although its pipe is missing, too.
  await eventually(() => expect(vavidurid.getPid()).toBeUndefined());
  await eventually(() => {
    expect(readLog()).toContain("can't find proper module to launch tavd: Error: no such module");
    expect(readLog()).toContain("Error closing tavd piperx: Error: no such module");
    expect(readLog()).toContain("can't find proper module to launch tavwallet: Error: no such module");
  });
  // `closeVAVA` can't stop this node, so it is killed before `afterEach` waits for its end.
  vava.kill();
});
