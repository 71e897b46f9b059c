/*
 * Exports five kinds of wallet history to CSV files in one run of the application and matches each
 * file's text against its pattern. A block is mined first, and its height must appear on the page
 * before the export form is opened. The `exports` table then drives one loop on the same form, in
 * which "Transactions" uses a typed path and a confirmation, while the other kinds use the file
 * chooser.
 */
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { controlNetwork } from "#simnet/control/client.ts";
import { startApplication } from "#test/harness/application.ts";
import { homeWithWallet, openWallet } from "#test/harness/wallet.ts";

/** The expected content of each export for a wallet that has only received 500 coins. */
const exports = [
  {
    kind: "Transactions",
    says: /^"time","hash","type",.*\n[^\n]*"regular","received",0\.0{8},500\.0{8},500\.0{8},0\.0{8}\n$/,
  },
  { kind: "Daily Balances", says: /\n"[^\n]*:59\.999[^\n]*",500\.0{8},[^\n]*,500\.0{8},0\.0{8},0\.0{8},0\.0{8}\n$/ },
  { kind: "Balances", says: /\n"[^\n]*",500\.0{8},0\.0{8},0\.0{8},0\.0{8},0\.0{8},500\.0{8},[0.,]*\n$/ },
  { kind: "Vote Time", says: /^"daysToVote","count"\n0\.0{8},0\.0{8}\n/ },
  {
    kind: "Tickets",
    says: /^"time","spenderTimestamp","status","ticketHash","spenderHash","sentAmount","returnedAmount"\n$/,
  },
];

it("exports each kind of the wallet's history to a file", async () => {
  const quelmont = await startApplication({ home: await homeWithWallet() });
  const page = await openWallet(quelmont);
  const network = await controlNetwork({ directory: join(quelmont.home, ".quelmont-simnet") });
  onTestFinished(() => network.leave());
  const height = await network.mine();
  await page.getByText(String(height), { exact: true }).waitFor();
  await page.getByRole("link", { name: "On-chain Transactions" }).click();
  await page.getByRole("tab", { name: "Export" }).click();
  for (const { kind, says } of exports) {
    await page.getByLabel("Export Type").press("ArrowDown");
    // The name must match exactly, because "Balances" is also a part of "Daily Balances".
    await page.getByRole("option", { name: kind, exact: true }).click();
    const file = join(quelmont.home, `${kind}.csv`);
    // only a path that was typed is asked about
    const isTyped = kind === "Transactions";
    if (isTyped) await page.getByLabel("Destination").fill(file);
    else {
      await page.getByRole("button", { name: "Select a path" }).click();
      await quelmont.chooseFile(file);
    }
    await page.getByRole("button", { name: "Export", exact: true }).click();
    if (isTyped) await quelmont.answerConfirmation("Accept");
    // The message contains the path, so the message left by the previous round can't end this wait
    // too early. Only after it is the file read.
    await page.getByText(`Export of file ‘${file}’ completed!`).waitFor();
    expect(await readFile(file, "utf8"), kind).toMatch(says);
  }
  await quelmont.stop();
});
