/*
 * Tests how Electron is obtained and how a failed start is explained, without the internet. The
 * download tests share a local server that sends an archive in three parts, while a faked clock
 * lets pauses of many seconds pass at once. Each test gets a temporary folder that also holds the
 * download cache, so no earlier download can answer for it.
 */
import { createHash } from "node:crypto";
import { cpSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { createServer, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { downloadElectron, explainFailedStart } from "./electron.mjs";
import { checkSum } from "./electronCopy.mjs";

const root = join(import.meta.dirname, "..");
/**
 * One part is one megabyte of the progress line, so after the second part it reads "2 of 3 MB".
 */
const PART = 1_000_000;
const archive = Buffer.alloc(3 * PART, "Electron");
const checksum = createHash("sha256").update(archive).digest("hex");
const name = `electron-v99.0.0-${process.platform}-${process.arch}.zip`;

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "quelmont-test-"));
  vi.stubEnv("electron_config_cache", join(folder, "cache"));
  vi.stubEnv("ELECTRON_OVERRIDE_DIST_PATH", undefined);
  return () => {
    vi.unstubAllEnvs();
    vi.useRealTimers();
    rmSync(folder, { recursive: true });
  };
});

/** Starts a download from a server that sends a part when the test says so. */
const startDownload = async (expected = checksum) => {
  // `setImmediate` stays real, because the loops in `sendPart` use it to let the network work
  // while the clock stands still.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const print = vi.spyOn(process.stdout, "write").mockReturnValue(true);
  let response: ServerResponse | undefined;
  const server = createServer((_request, opened) => {
    opened.writeHead(200, { "content-length": archive.length });
    response = opened;
  });
  await new Promise<void>((listening) => server.listen(0, "127.0.0.1", listening));
  onTestFinished(() => {
    server.closeAllConnections();
    server.close();
  });
  // The system chooses the port, so the address is known only once the server listens.
  vi.stubEnv("ELECTRON_MIRROR", `http://127.0.0.1:${(server.address() as AddressInfo).port}/`);
  const download = downloadElectron({ version: "99.0.0", checksums: { [name]: expected } });
  // A download may fail before the test awaits it; without this handler Node would report an
  // unhandled rejection. The test still gets the error from `download` itself.
  download.catch(() => {});
  return {
    download,
    // Parts count from 1: number 2 sends bytes 1,000,000 to 1,999,999. The clock moves only after
    // the progress line has appeared, so the pause begins when the part has been received.
    sendPart: async (number: number, pauseMs: number) => {
      while (!response) await new Promise(setImmediate);
      response.write(archive.subarray((number - 1) * PART, number * PART));
      const shown = `\rDownloading Electron 99.0.0: ${number} of 3 MB`;
      while (!print.mock.calls.some(([text]) => text === shown)) await new Promise(setImmediate);
      vi.advanceTimersByTime(pauseMs);
    },
  };
};

it("downloads over a slow line", async () => {
  const { download, sendPart } = await startDownload();
  // The pauses add up to 57 s, but none reaches 20 s, so the limit has to start again with each
  // part.
  for (const number of [1, 2, 3]) await sendPart(number, 19_000);
  expect(archive.equals(readFileSync(await download))).toBe(true);
});

it("gives up a download that stalls", async () => {
  const { download, sendPart } = await startDownload();
  await sendPart(1, 20_000);
  await expect(download).rejects.toThrow("nothing received for 20 s");
});

it("refuses a changed file, and doesn't keep it", async () => {
  const { download, sendPart } = await startDownload("00".repeat(32));
  for (const number of [1, 2, 3]) await sendPart(number, 0);
  await expect(download).rejects.toThrow("did not match expected checksum");
  expect(readdirSync(folder, { recursive: true })).not.toContain(name);
});

it("refuses a changed copy", () => {
  const file = join(folder, "copy.tgz");
  writeFileSync(file, "Electron");
  const sum = createHash("sha512").update("Electron").digest("base64");
  expect(() => checkSum(file, sum)).not.toThrow();
  // The length stays the same and only one letter changes its case, so the checksum alone can
  // tell.
  writeFileSync(file, "electron");
  expect(() => checkSum(file, sum)).toThrow("has been changed");
});

it("uses the older copy for the local network only", async () => {
  const modules = join(folder, "node_modules");
  cpSync(join(root, "scripts"), join(folder, "scripts"), { recursive: true });
  for (const file of ["package.json", "checksums.json", "install.js"])
    cpSync(join(root, "node_modules/electron", file), join(modules, "electron", file));
  symlinkSync(join(root, "node_modules/@electron"), join(modules, "@electron"));
  mkdirSync(join(modules, ".electron-copy"));
  // The running Node program serves as the older copy, being an executable that surely exists.
  symlinkSync(process.execPath, join(modules, ".electron-copy/electron"));
  // Nothing normally listens on this port, so the download fails at once.
  vi.stubEnv("ELECTRON_MIRROR", "http://127.0.0.1:1/");

  // Importing by the copied file's address loads a separate module, not the one imported above.
  const { ensureElectron } = await import(pathToFileURL(join(folder, "scripts/electron.mjs")).href);
  expect(await ensureElectron({ isLocal: true })).toBe(join(modules, ".electron-copy/electron"));
  await expect(ensureElectron({ isLocal: false })).rejects.toThrow(
    /^Electron can't be downloaded, and real coins need it: .+$/,
  );
});

it.each([
  { uid: 1000, signal: "SIGTRAP", isRefused: true },
  { uid: 1000, signal: "SIGSEGV", isRefused: false },
  // only there the sandbox is off
  { uid: 0, signal: "SIGTRAP", isRefused: false },
])("user $uid and $signal: the sandbox is refused: $isRefused", ({ uid, signal, isRefused }) => {
  vi.spyOn(process, "getuid").mockReturnValue(uid);
  const helper = join(folder, "chrome-sandbox");
  writeFileSync(helper, "");
  const reason = explainFailedStart(join(folder, "electron"), signal);
  // The helper needs root as its owner and the setuid bit, the 4 in 4755.
  if (isRefused) expect(reason).toContain(`sudo chown root:root "${helper}" && sudo chmod 4755 "${helper}"`);
  else expect(reason).toBeUndefined();
});
