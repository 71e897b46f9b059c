/** From the first launch to an open wallet, as somebody walks it who has never seen one. */
import axe from "axe-core";
import type { Frame } from "playwright-core";
import { expect, it } from "vitest";
import { startApplication } from "#test/harness/application.ts";

const PASSPHRASE = "correct horse";

/** Everyone can read and use what shows. */
const checkScreen = async (page: Frame) => {
  await page.evaluate(axe.source);
  const { violations } = (await page.evaluate("axe.run()")) as axe.AxeResults;
  expect(violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`))).toEqual([]);
};

const press = (page: Frame, name: string) => page.getByRole("button", { name, exact: true }).click();

it("leads from the first launch to an open wallet, and back to it after a restart", async () => {
  const quelmont = await startApplication({ args: ["--testnet"] });
  const page = await quelmont.walletPage();
  await press(page, "Continue");
  await page.getByRole("button", { name: /^Standard/ }).click();
  await page.getByRole("button", { name: /^Enable SPV/ }).click();
  await press(page, "Skip");

  await page.getByRole("button", { name: "Create a New Wallet" }).waitFor();
  await checkScreen(page);
  // from here on by keyboard alone
  const { keyboard } = page.page();
  await page.getByRole("button", { name: "Create a New Wallet" }).focus();
  await keyboard.press("Enter");
  await page.getByLabel("Wallet Name").waitFor();
  await keyboard.type("mine");
  await keyboard.press("Enter");
  await page.getByRole("button", { name: "Copy seed words to clipboard" }).waitFor();
  await checkScreen(page);
  await page.getByRole("button", { name: "Continue" }).focus();
  await keyboard.press("Enter");
  await page.getByLabel("Private passphrase", { exact: true }).focus();
  await keyboard.type(PASSPHRASE);
  await keyboard.press("Tab");
  await keyboard.press("Tab");
  await keyboard.type(PASSPHRASE);
  await checkScreen(page);
  await keyboard.press("Enter");
  await (await quelmont.confirmationView()).getByRole("button", { name: "Accept" }).click();

  await press(page, "Open Wallet");
  await press(page, "Ask me later");
  await page.getByText("Overview").waitFor();
  await quelmont.stop();

  const again = await startApplication({ args: ["--testnet"], home: quelmont.home });
  const second = await again.walletPage();
  await second.getByRole("button", { name: /^mine/ }).click();
  await press(second, "Open Wallet");
  await press(second, "Save");
  await second.getByText("Overview").waitFor();
}, 120_000);
