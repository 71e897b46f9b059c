/** Tests the application's start and exit. */
import { chmodSync, existsSync, statSync } from "node:fs";
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { dataDirectoryOf, launchApplication, startApplication } from "../harness/application.ts";
import { homeWith } from "../harness/wallet.ts";

it("opens the wallet page and leaves no process or file behind", async () => {
  const quelmont = await startApplication({ args: ["--testnet"] });
  const page = await quelmont.walletPage();
  await page.locator("body *").first().waitFor();
  expect(await quelmont.desktop.title()).toMatch(/^Quelmont - \d/);
  await quelmont.stop();
});

it("shows other users of the machine neither its files nor a picture of its windows", async () => {
  const home = await homeWith();
  // Opens the directory to other users on purpose, so that the start has to restrict it again. The
  // last line expects 0700.
  chmodSync(dataDirectoryOf(home), 0o755);
  const quelmont = await startApplication({ home });
  const page = await quelmont.walletPage();
  // two frames later, the first one has been drawn
  await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn))));
  // Electron runs several processes, and each of them could have created shared memory, so the
  // process numbers of all are collected.
  const own = await quelmont.desktop.evaluate(({ app }) => app.getAppMetrics().map(({ pid }) => pid));
  // Lists the machine's shared memory segments, through which window pictures can be passed
  // between processes. The first line holds the column titles and is dropped.
  const [, ...segments] = (await readFile("/proc/sysvipc/shm", "utf8")).trim().split("\n");
  const open = segments.filter((segment) => {
    const [, , mode = "", , creator] = segment.trim().split(/\s+/);
    // The mode is written in octal. For 600, the mask 077 leaves 0, which means private; for 666
    // it leaves 066, and the segment counts as open.
    return own.includes(Number(creator)) && Number.parseInt(mode, 8) & 0o077;
  });
  expect(open).toEqual([]);
  expect(statSync(dataDirectoryOf(home)).mode & 0o777).toBe(0o700);
});

// The rows differ in how the application is started and what ends it. Without a `key`, the process
// that started it is killed; with one, the character is typed into its terminal.
it.each([
  { cause: "npm is killed", usesNpm: true },
  { cause: "the script that started it is killed" },
  { cause: "its terminal is closed", usesNpm: true, hasTerminal: true },
  { cause: "Ctrl+C is pressed", usesNpm: true, hasTerminal: true, key: "\x03" },
])("closes in order when $cause", async ({ key, usesNpm, hasTerminal }) => {
  // with --debug, it also writes to the terminal after that has been closed
  const args = ["--testnet", "--debug"];
  const quelmont = await startApplication({ args, pages: 3, usesNpm, hasTerminal });
  await quelmont.walletPage();
  // SIGKILL can't be caught, so the killed process has no chance to pass anything on. The
  // application must notice by itself that its starter is gone.
  if (key) quelmont.process.stdin?.write(key);
  else quelmont.process.kill("SIGKILL");
  const log = () => readFile(join(dataDirectoryOf(quelmont.home), "quelmont.log"), "utf8");
  // The line must appear before `stop()` is called, so that it proves the application closed
  // because of the event and not because of the test.
  await expect.poll(log).toContain("Closing quelmont.");
  await quelmont.stop();
});

it("a run on the local network does not change the data of real wallets and nodes", async () => {
  // Without `QUELMONT_HOME`, the application has to choose its data directory itself, and must
  // choose one inside the local network's folder.
  const quelmont = await startApplication({ env: { QUELMONT_HOME: undefined } });
  await quelmont.walletPage();
  const own = join(quelmont.home, ".quelmont-simnet/home/.config/quelmont");
  await expect.poll(() => existsSync(join(own, "config.json"))).toBe(true);
  await quelmont.stop();
  // The second argument of `expect` names the file in a failure. The mask 077 covers the rights of
  // the group and of others, none of which may be set.
  for (const file of [own, join(own, "quelmont.log"), join(own, "wallets/testnet")])
    expect(statSync(file).mode & 0o077, file).toBe(0);
  for (const real of [".config/quelmont", ".vava"]) expect(existsSync(join(quelmont.home, real)), real).toBe(false);
});

it("passes its arguments to the application, not to Electron", async () => {
  const folder = await mkdtemp(join(tmpdir(), "quelmont-electron-"));
  onTestFinished(() => rm(folder, { recursive: true, force: true }));
  // A script in place of Electron: it prints its arguments one to a line and exits with 3, a code
  // that shows below that this script ran and that its exit code is passed on.
  await writeFile(join(folder, "electron"), `#!/bin/sh\nprintf '%s\\n' "$@"; exit 3\n`, { mode: 0o755 });
  // `launchApplication` is used because no window will open. The variable makes the `electron`
  // package take its program from the given folder.
  const quelmont = await launchApplication({ args: ["--debug"], env: { ELECTRON_OVERRIDE_DIST_PATH: folder } });
  expect(await quelmont.exited).toEqual({ code: 3, signal: null });
  // Electron reads the arguments before the application's folder, and ignores those after `--`
  expect(quelmont.output()).toContain(`\n${join(import.meta.dirname, "../../build/app")}\n--\n--debug\n`);
});
