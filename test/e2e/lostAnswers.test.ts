/** The wallet daemon does its work, but its answers never arrive: the user must not be led to do it again. */
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { EXTERNALREQUEST_STAKEPOOL_LISTING } from "#app/constants/quelmont.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { startApplication } from "#test/harness/application.ts";
import { press } from "#test/harness/busyWallet.ts";
import { givePassphrase, homeWith, openNewWallet, openTab, PASSPHRASE, vspHosts } from "#test/harness/wallet.ts";

/**
 * Before each action, the test orders the loss of the daemon's answers, and then waits for the
 * same success message as if they had arrived. The network control connects before the application
 * starts, so that even the first call, which creates the wallet, can lose its answer. The contents
 * of the simulated chain show at the end of a step whether work was repeated or an order was left
 * unused.
 */
const NEW_PASSPHRASE = "another horse";

it("creates a wallet and an account, buys a ticket and changes the passphrase once, although every answer is lost", async () => {
  const home = await homeWith({ allowed_external_requests: [EXTERNALREQUEST_STAKEPOOL_LISTING] });
  const control = await controlNetwork({ directory: join(home, ".quelmont-simnet") });
  onTestFinished(() => control.leave());
  await control.change({ blockSeconds: 0 });
  const lose = (call: string) => control.loseNextAnswer({ program: "vavidurid", call });
  const quelmont = await startApplication({ home });

  await lose("CreateWallet");
  const page = await openNewWallet(quelmont);
  await control.mine();

  await page.getByRole("link", { name: "Accounts" }).click();
  // One press of the button leads to both calls, so both losses are ordered before it.
  for (const call of ["NextAccount", "SetAccountPassphrase"]) await lose(call);
  await press(page, "Add New");
  await page.getByLabel("New Account Name").fill("savings");
  await givePassphrase(page);
  await page.getByText("Successfully created a new account.").waitFor();

  await page.getByRole("link", { name: "Staking" }).first().click();
  await press(page, "Next");
  await press(page, "Next");
  await press(page, "I understand and accept the risks");
  const vsp = page.getByRole("combobox", { name: "VSP" });
  // Picks the host by its fee of 1, which the text awaited below confirms.
  await vsp.fill((await vspHosts(page))(1));
  await vsp.press("Enter");
  await page.getByText("VSP Fee: 1 %").waitFor();
  await lose("PurchaseTickets");
  await press(page, "Purchase");
  await givePassphrase(page);
  await page.getByText("You bought 1 ticket").waitFor();
  // A repeated purchase would have added a second entry.
  expect(control.network.chain.vspTickets.size).toBe(1);

  await openTab(page, "settings", "Privacy and Security");
  for (const call of ["ChangePassphrase", "SetAccountPassphrase"]) await lose(call);
  await press(page, "Update Private Passphrase");
  // Without `exact`, this label would also match "New Private Passphrase".
  await page.getByLabel("Private Passphrase", { exact: true }).fill(PASSPHRASE);
  await page.getByLabel("New Private Passphrase").fill(NEW_PASSPHRASE);
  await page.getByLabel("Confirm", { exact: true }).fill(NEW_PASSPHRASE);
  await press(page, "Continue");
  await page.getByText("Successfully changed private passphrase.").waitFor();
  // Orders that were never used would remain here. An empty map shows that each named call was
  // really made and lost its answer.
  expect(control.network.chain.orders.size).toBe(0);
});
