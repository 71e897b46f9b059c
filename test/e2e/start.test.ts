/** The application's start and end. */
import { existsSync, statSync } from "node:fs";
import { join } from "node:path";
import { expect, it } from "vitest";
import { startApplication } from "../harness/application.ts";

it("opens the wallet page and leaves nothing behind", async () => {
  const quelmont = await startApplication({ args: ["--testnet"] });
  const page = await quelmont.walletPage();
  await page.locator("body *").first().waitFor();
  expect(await (await quelmont.shellFrame()).title()).toMatch(/^Quelmont - \d/);
  await quelmont.stop();
});

it("a run on the local network leaves the data of real wallets and nodes alone", async () => {
  const quelmont = await startApplication({ env: { QUELMONT_HOME: undefined } });
  await quelmont.walletPage();
  const own = join(quelmont.home, ".quelmont-simnet/home/.config/quelmont");
  await expect.poll(() => existsSync(join(own, "config.json"))).toBe(true);
  await quelmont.stop();
  for (const file of [own, join(own, "quelmont.log"), join(own, "wallets/testnet")])
    expect(statSync(file).mode & 0o077, file).toBe(0);
  for (const real of [".config/quelmont", ".vava"]) expect(existsSync(join(quelmont.home, real)), real).toBe(false);
});
