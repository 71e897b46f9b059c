/*
 * Removes a built-in array method from the running page, so that a background command throws a
 * TypeError as soon as a payment arrives. The error must then show up twice: in the application's
 * log file, and as the rejection of `stop()`, which makes a test fail that doesn't expect it.
 */
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { eventually } from "#test/eventually.ts";
import { dataDirectoryOf, startApplication } from "#test/harness/application.ts";
import { homeWithWallet, openWallet } from "#test/harness/wallet.ts";

it("logs a TypeError of a background command, and fails the test in which it was thrown", async () => {
  const quelmont = await startApplication({ home: await homeWithWallet() });
  const page = await openWallet(quelmont);
  const network = await controlNetwork({ directory: join(quelmont.home, ".quelmont-simnet") });
  onTestFinished(() => network.leave());
  await page.getByRole("link", { name: "On-chain Transactions" }).click();
  await page.getByRole("tab", { name: "Receive" }).click();
  const address = await page.getByText(/^Ts\w{33}$/).innerText();

  // called by the command that lists new transactions
  await page.evaluate("delete Array.prototype.findLast");
  // The payment is what makes the broken command run, so it has to follow the deletion.
  await network.pay(address, UNIT_DIVISOR);

  const fault = /Failed in the background: PROGRAMMING ERROR: TypeError: .*findLast is not a function/;
  const log = join(dataDirectoryOf(quelmont.home), "quelmont.log");
  // The log is read until the error is in it; stopping earlier could end the application before
  // the command has run.
  await eventually(async () => expect(await readFile(log, "utf8")).toMatch(fault));
  await expect(quelmont.stop()).rejects.toThrow(fault);
});
