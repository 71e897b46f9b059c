import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { controlNetwork } from "#simnet/control/client.ts";
import { startApplication } from "#test/harness/application.ts";
import { homeWith, openNewWallet } from "#test/harness/wallet.ts";

it("exports the wallet's history to a file", async () => {
  const quelmont = await startApplication({ home: await homeWith() });
  const page = await openNewWallet(quelmont);
  const network = await controlNetwork({ directory: join(quelmont.home, ".quelmont-simnet") });
  onTestFinished(() => network.leave());
  await network.change({ blockSeconds: 0 });
  // the network's gift to a new wallet comes with the next block
  const height = await network.mine();
  await page.getByText(String(height), { exact: true }).waitFor();
  await page.getByRole("link", { name: "On-chain Transactions" }).click();
  await page.getByRole("tab", { name: "Export" }).click();
  const file = join(quelmont.home, "history.csv");
  await page.getByLabel("Destination").fill(file);
  await page.getByRole("button", { name: "Export", exact: true }).click();
  await page.getByText(`Export of file ‘${file}’ completed!`).waitFor();
  const [columns, gift] = (await readFile(file, "utf8")).split("\n");
  expect(columns).toBe('"time","hash","type","direction","fee","amount","credits","debits"');
  expect(gift).toMatch(/"regular","received",0.00000000,500.00000000,/);
  await quelmont.stop();
});
