/** The application's start and end. */
import { expect, it } from "vitest";
import { startApplication } from "../harness/application.ts";

it("opens the wallet page and leaves nothing behind", async () => {
  const quelmont = await startApplication({ args: ["--testnet"] });
  const page = await quelmont.walletPage();
  await page.locator("body *").first().waitFor();
  expect(await (await quelmont.shellFrame()).title()).toMatch(/^Quelmont - \d/);
  await quelmont.stop();
});
