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

it("ends with the npm that has started it", async () => {
  const quelmont = await startApplication({ args: ["--testnet"], usesNpm: true });
  await quelmont.walletPage();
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

it("says in one line that Electron can't start on this system, and runs on Chromium", async () => {
  const folder = await mkdtemp(join(tmpdir(), "quelmont-electron-"));
  onTestFinished(() => rm(folder, { recursive: true, force: true }));
  const words = join(folder, "words");
  await writeFile(join(folder, "electron"), `#!/bin/sh\nprintf '%s\\n' "$@" > "${words}"; kill -TRAP $$\n`, {
    mode: 0o755,
  });
  const quelmont = await startApplication({ args: ["--debug"], env: { ELECTRON_OVERRIDE_DIST_PATH: folder } });
  await quelmont.walletPage();
  expect(quelmont.output()).toContain("Electron can't start here (SIGTRAP): Quelmont runs on Chromium.\n");
  // Electron reads the arguments before the application's folder, and ignores those after `--`
  const [certificate, , , application, dashes, debug] = (await readFile(words, "utf8")).split("\n");
  expect(certificate).toMatch(/^--ignore-certificate-errors-spki-list=/);
  expect([application, dashes, debug]).toEqual([join(import.meta.dirname, "../../build/app"), "--", "--debug"]);
});

const electron = join(import.meta.dirname, "../../node_modules/electron");
const hasElectron = existsSync(join(electron, "path.txt")) && Boolean(process.env.DISPLAY);

it.skipIf(!hasElectron)(
  "opens on Electron and ends when it is told to (skipped without Electron's binary)",
  async () => {
    const folder = join(electron, "dist");
    const quelmont = await launchApplication({ env: { ELECTRON_OVERRIDE_DIST_PATH: folder } });
    const log = () => readFile(join(dataDirectoryOf(quelmont.home), "quelmont.log"), "utf8").catch(() => "");
    await expect.poll(log).toContain("Main app container mounted");
    expect(quelmont.output()).not.toContain("runs on Chromium");
    await quelmont.stop();
  },
);
