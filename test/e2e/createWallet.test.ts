/** From the launch to an open wallet, as somebody walks it who has never seen one. */
import { mkdir, mkdtemp, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Frame } from "playwright-core";
import { it } from "vitest";
import { startApplication } from "#test/harness/application.ts";

const PASSPHRASE = "correct horse";

/** A home whose first questions are answered. */
const homeWith = async (settings: object = {}) => {
  const home = await mkdtemp(join(tmpdir(), "quelmont-test-"));
  await mkdir(join(home, ".config/quelmont"), { recursive: true });
  const answered = { set_language: false, show_privacy: false, show_spvchoice: false, show_tutorial: false };
  await writeFile(
    join(home, ".config/quelmont/config.json"),
    JSON.stringify({ ...answered, locale: "en", network: "testnet", spv_mode: true, ...settings }),
  );
  return home;
};

const shot = async (page: Frame, name: string) => {
  if (!process.env.SHOTS) return;
  for (const width of [1400, 1180, 768]) {
    await page.page().setViewportSize({ width, height: 850 });
    await new Promise((resolve) => setTimeout(resolve, 400));
    await page.page().screenshot({ path: join(process.env.SHOTS, `${name}-${width}.png`) });
  }
  await page.page().setViewportSize({ width: 1400, height: 850 });
};

it("creates a new wallet and opens it", async () => {
  const quelmont = await startApplication({ home: await homeWith({ theme: process.env.THEME ?? "theme-light" }) });
  const page = await quelmont.walletPage();
  page.page().on("console", (message) => console.log(message.text()));
  await page.getByRole("button", { name: "Create a New Wallet" }).waitFor();
  await shot(page, "1-empty-list");
  await page.getByRole("button", { name: "Create a New Wallet" }).click();
  await page.getByLabel("Wallet Name").fill("mine");
  await shot(page, "2-name");
  await page.getByRole("button", { name: "Creating" }).click();
  await page.getByText("Copy seed words to clipboard").waitFor();
  await shot(page, "3-seed");
  await page.getByRole("button", { name: "Continue" }).click();
  await page.getByLabel("Private passphrase", { exact: true }).fill(PASSPHRASE);
  await page.getByLabel("Repeat Private Passphrase").fill(PASSPHRASE);
  await shot(page, "4-confirm");
  await page.getByRole("button", { name: "Create Wallet" }).click();
  await (await quelmont.confirmationView()).getByRole("button", { name: "Accept" }).click();
  await page.getByRole("button", { name: "Open Wallet" }).waitFor();
  await shot(page, "5-open");
  await page.getByRole("button", { name: "Open Wallet" }).click();
  await shot(page, "6-auto");
  await page.getByRole("button", { name: "Ask me later" }).click();
  await page.getByText("Overview").waitFor();
  await shot(page, "7-home");
});
