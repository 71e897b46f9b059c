/** Tests the application's start and exit. */
import { existsSync, statSync } from "node:fs";
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { dataDirectoryOf, launchApplication, startApplication } from "../harness/application.ts";

it("opens the wallet page and leaves no process or file behind", async () => {
  const quelmont = await startApplication({ args: ["--testnet"] });
  const page = await quelmont.walletPage();
  await page.locator("body *").first().waitFor();
  expect(await quelmont.desktop.title()).toMatch(/^Quelmont - \d/);
  await quelmont.stop();
});

it("shares no picture of its windows with other users of the machine", async () => {
  const quelmont = await startApplication({ args: ["--testnet"] });
  const page = await quelmont.walletPage();
  // two frames later, the first one has been drawn
  await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn))));
  const own = await quelmont.desktop.evaluate(({ app }) => app.getAppMetrics().map(({ pid }) => pid));
  const [, ...segments] = (await readFile("/proc/sysvipc/shm", "utf8")).trim().split("\n");
  const open = segments.filter((segment) => {
    const [, , mode = "", , creator] = segment.trim().split(/\s+/);
    return own.includes(Number(creator)) && Number.parseInt(mode, 8) & 0o077;
  });
  expect(open).toEqual([]);
});

it.each([
  { killed: "npm", usesNpm: true },
  { killed: "the script that started it", usesNpm: false },
])("closes in order when $killed is killed", async ({ usesNpm }) => {
  const quelmont = await startApplication({ args: ["--testnet"], usesNpm });
  await quelmont.walletPage();
  quelmont.process.kill("SIGKILL");
  const log = () => readFile(join(dataDirectoryOf(quelmont.home), "quelmont.log"), "utf8");
  await expect.poll(log).toContain("Closing quelmont.");
  await quelmont.stop();
});

it("a run on the local network does not change the data of real wallets and nodes", async () => {
  const quelmont = await startApplication({ env: { QUELMONT_HOME: undefined } });
  await quelmont.walletPage();
  const own = join(quelmont.home, ".quelmont-simnet/home/.config/quelmont");
  await expect.poll(() => existsSync(join(own, "config.json"))).toBe(true);
  await quelmont.stop();
  for (const file of [own, join(own, "quelmont.log"), join(own, "wallets/testnet")])
    expect(statSync(file).mode & 0o077, file).toBe(0);
  for (const real of [".config/quelmont", ".vava"]) expect(existsSync(join(quelmont.home, real)), real).toBe(false);
});

it("passes its arguments to the application, not to Electron", async () => {
  const folder = await mkdtemp(join(tmpdir(), "quelmont-electron-"));
  onTestFinished(() => rm(folder, { recursive: true, force: true }));
  await writeFile(join(folder, "electron"), `#!/bin/sh\nprintf '%s\\n' "$@"; exit 3\n`, { mode: 0o755 });
  const quelmont = await launchApplication({ args: ["--debug"], env: { ELECTRON_OVERRIDE_DIST_PATH: folder } });
  expect(await quelmont.exited).toEqual({ code: 3, signal: null });
  // Electron reads the arguments before the application's folder, and ignores those after `--`
  expect(quelmont.output()).toContain(`\n${join(import.meta.dirname, "../../build/app")}\n--\n--debug\n`);
});
