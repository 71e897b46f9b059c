/** Uses a Lightning node on the local network, from its first start until its channel is closed. */
import { join } from "node:path";
import type { Frame } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { UNIT_DIVISOR as COIN } from "#app/constants/tavrel.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { checkAccessibility } from "#test/harness/accessibility.ts";
import { startApplication } from "#test/harness/application.ts";
import { homeWithWallet, openWallet, PASSPHRASE } from "#test/harness/wallet.ts";

/** The test starts the application and the node twice, and mines a dozen blocks. */
const LONG_ROAD_MS = 600_000;

/**
 * Follows the menu link before it chooses the tab, so that it doesn't matter which screen is
 * shown. Pass `screen` for tabs outside the Lightning screen, such as Receive of the on-chain
 * transactions.
 */
const openTab = async (page: Frame, name: string, screen = "Lightning Transactions") => {
  await page.getByRole("link", { name: screen }).click();
  await page.getByRole("tab", { name }).click();
};

/**
 * Serves the first start and the start after the restart alike. It resolves once the account
 * overview is shown, so callers can open tabs at once.
 */
const startNode = async (page: Frame) => {
  await page.getByRole("button", { name: "Start and Unlock LN Wallet" }).click();
  await page.getByLabel("Private Passphrase").fill(PASSPHRASE);
  await page.getByLabel("Private Passphrase").press("Enter");
  await page.getByText("LN Account Overview").waitFor();
};

it("starts on an account of its own, opens a channel, pays, is paid, and gives everything back", {
  timeout: LONG_ROAD_MS,
}, async () => {
  const home = await homeWithWallet();
  const quelmont = await startApplication({ home });
  const page = await openWallet(quelmont);
  const network = await controlNetwork({ directory: join(home, ".quelmont-simnet") });
  // Registered directly after connecting, so that the connection also ends when a later
  // expectation fails.
  onTestFinished(() => network.leave());
  // Without `exact`, Playwright matches parts of names: "Close" would also find "Close Channel".
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  const closeDialog = () => page.getByRole("dialog").getByRole("button", { name: "Close", exact: true }).click();

  await page.getByRole("link", { name: "Lightning Transactions" }).click();
  const accept = button("I understand and accept the risks");
  // The loop runs for slides 1 to 5. The button must be disabled on each of them, and works only
  // after the fifth Next.
  for (let slide = 1; slide < 6; slide++) {
    expect(await accept.isDisabled()).toBe(true);
    await button("Next").click();
  }
  await accept.click();
  await startNode(page);

  await openTab(page, "Receive", "On-chain Transactions");
  // Matches "Ts" and 33 further characters. The locator searches anew at each use, so it also
  // finds the address that replaces this one.
  const address = page.getByText(/^Ts\w{33}$/);
  const other = await address.innerText();
  await page.getByRole("combobox").press("ArrowDown");
  await page.getByRole("option", { name: "LN Account" }).click();
  // The new address appears some time after the choice. Reading it too early would send the coins
  // to the account that was selected before.
  await expect.poll(() => address.innerText()).not.toBe(other);
  await network.pay(await address.innerText(), 20 * COIN);
  await network.mine();

  await openTab(page, "Channels");
  await button("Search For Nodes").click();
  await page.getByPlaceholder("Search the network").fill("alder");
  await button("Select Node").click();
  // Of the 10 committed, 4 go to the other node, which leaves about 6 here. That is enough to pay
  // 2, and the other side can then pay 1.5 from its 6.
  await page.getByLabel("Amount to Commit").fill("10");
  await page.getByLabel("Push Amount").fill("4");
  // The answer to the call is lost, yet the dialog below must still report the new channel.
  await network.loseNextAnswer({ program: "zerira", call: "OpenChannel" });
  await button("Create Channel").click();
  await page.getByRole("dialog", { name: "Channel Created" }).waitFor();
  await checkAccessibility(page);
  await closeDialog();
  await network.mine(3);
  // The `s` flag lets the dot match line breaks between the two words. The same locator finds the
  // channel again when it is closed.
  const channel = page.getByRole("button", { name: /Local.*Remote/s });
  await channel.getByText("Open").waitFor();

  await openTab(page, "Send");
  await page.getByLabel("Lightning Payment Request Code").fill(network.createInvoice(2 * COIN, "A cup of tea"));
  await page.getByText("A cup of tea").waitFor();
  await checkAccessibility(page);
  await button("Send").click();
  await quelmont.answerConfirmation("Accept");
  await page.getByRole("button", { name: /^Sent Payment.*2\.00000 TAV.*Confirmed/s }).waitFor();

  await openTab(page, "Receive");
  await page.getByLabel("Requested Amount").fill("1.5");
  await page.getByLabel("Description").fill("Bread");
  await button("Create Invoice").click();
  const invoice = page.getByRole("button", { name: /^Invoice for.*1\.50000 TAV/s });
  // Opened before the invoice is paid, because the test also checks that an open dialog follows
  // the payment.
  await invoice.click();
  await network.payInvoice(
    await page
      .getByRole("dialog")
      .getByText(/^lnttav/)
      .innerText(),
  );
  // the open dialog is updated
  await page.getByRole("dialog").getByText("Settle Date").waitFor();
  expect(await button("Cancel Invoice").isDisabled()).toBe(true);
  await closeDialog();

  await openTab(page, "Channels");
  await channel.click();
  await button("Close Channel").click();
  await page.getByText("Attempt cooperative close").waitFor();
  await button("Confirm").click();
  // The text can occur more than once, and Playwright refuses to wait for an ambiguous locator,
  // hence `last`.
  await page.getByText("Pending", { exact: true }).last().waitFor();
  await network.mine();
  await page.getByText("Cooperative").waitFor();
  await button("Back").click();

  // 20 received, 4 given to the other node, 2 paid and 1.5 received by Lightning, minus fees
  await openTab(page, "Overview");
  const total = page.locator("dl > div", { hasText: "Total Account Balance" });
  // 20 - 4 - 2 + 1.5 gives 15.5, and the fees must take less than 0.01 of it. Polling allows for a
  // total that is updated late.
  await expect.poll(() => total.innerText()).toMatch(/15\.49/);
  await checkAccessibility(page);
  await quelmont.stop();

  // Starts with the same home after the first application has stopped, so the activities below
  // must survive a restart of both the application and the node.
  const again = await startApplication({ home });
  const reopened = await openWallet(again);
  await reopened.getByRole("link", { name: "Lightning Transactions" }).click();
  await startNode(reopened);
  for (const activity of ["Channel Closed", "Channel Funding", "Invoice for", "Sent Payment"]) {
    await reopened.getByText(activity).waitFor();
  }
});
