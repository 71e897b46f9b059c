/** Tests the overview and the accounts with the real application on the local network. */
import { join } from "node:path";
import type { Frame } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { type Application, startApplication } from "#test/harness/application.ts";
import { homeWithWallet, openWallet, PASSPHRASE } from "#test/harness/wallet.ts";

/**
 * This address doesn't belong to the wallet, so an amount sent to it leaves the total balance.
 */
const STRANGER = "TsfDLrRkk9ciUuwfp2b8PawwnukYD7yAjGd";

const start = async () => {
  const quelmont = await startApplication({ home: await homeWithWallet() });
  const page = await openWallet(quelmont);
  // Joins the network inside this application's home, so that blocks and payments made through
  // `control` reach its wallet.
  const control = await controlNetwork({ directory: join(quelmont.home, ".quelmont-simnet") });
  onTestFinished(() => control.leave());
  return { quelmont, page, control };
};

const goTo = (page: Frame, screen: string) => page.getByRole("link", { name: screen }).click();

/**
 * Expects a completed form. The passphrase is entered in the page's dialog, but the final
 * confirmation is answered through the application, because it isn't part of the page's frame.
 */
const confirm = async (quelmont: Application, page: Frame) => {
  await page.getByRole("button", { name: "Send", exact: true }).click();
  await page.getByLabel("Private Passphrase").fill(PASSPHRASE);
  await page.getByRole("dialog").getByRole("button", { name: "Continue" }).click();
  await quelmont.answerConfirmation("Accept");
};

it("the overview shows incoming and outgoing transactions", async () => {
  const { quelmont, page, control } = await start();
  // Locators are evaluated anew at each use, so they can be defined before the rows and figures
  // exist.
  const total = page.locator("header").filter({ hasText: "Current Total Balance" });
  const figures = page.getByRole("tabpanel");
  const row = (text: RegExp) => page.getByRole("link", { name: text });
  // the initial payment of the local network to a new wallet
  await expect.poll(() => total.innerText()).toContain("500.00000 TAV");
  await control.mine();

  await goTo(page, "On-chain Transactions");
  await page.getByRole("tab", { name: "Receive" }).click();
  const address = await page.getByText(/^Ts\w+$/).innerText();
  await goTo(page, "Overview");
  // The amount is in the smallest unit; this one is shown as 50.00000 TAV. The total rises from
  // 500 to 550 while the payment is still pending.
  await control.pay(address, 50 * UNIT_DIVISOR);
  // The pending row must be seen before the block is mined. Otherwise the later check for no
  // pending rows could pass before the payment had even arrived.
  await row(/50\.00000 TAV.*Pending/).waitFor();
  await expect.poll(() => total.innerText()).toContain("550.00000 TAV");
  await control.mine();
  await expect.poll(() => row(/Pending/).count()).toBe(0);
  expect(await figures.innerText()).toMatch(/550\.00000 TAV\s+Available\s+0\.00000 TAV\s+Locked/);

  await goTo(page, "On-chain Transactions");
  await page.getByRole("tab", { name: "Send" }).click();
  // From 550 TAV, this leaves 548.5 minus the fee, so a small fee gives a total that starts with
  // 548.49.
  await page.getByLabel("Amount").fill("1.5");
  await page.getByLabel("Send to").fill(STRANGER);
  await confirm(quelmont, page);
  await goTo(page, "Overview");
  await row(/-1\.50.*Pending/).waitFor();
  // minus the fee
  await expect.poll(() => total.innerText()).toMatch(/548\.49\d+ TAV/);
  await row(/-1\.50/).click();
  await page.getByText(STRANGER).first().waitFor();
});

it("accounts are created, renamed and hidden, and show their keys on request", async () => {
  const { page } = await start();
  await goTo(page, "Accounts");
  // Matches only a collapsed account, so a click on it always expands and never collapses.
  const closed = (name: string) => page.getByRole("button", { name, expanded: false });
  // Names must match exactly, because "Rename" is also part of "Rename Account".
  const action = (name: string) => page.getByRole("button", { name, exact: true });

  await action("Add New").click();
  await page.getByLabel("New Account Name").fill("savings");
  await page.getByLabel("Private Passphrase").fill(PASSPHRASE);
  await page.getByLabel("Private Passphrase").press("Enter");
  await closed("savings").click();

  await action("Rename Account").click();
  await page.getByLabel("New Account Name:").fill("boat");
  await action("Rename").click();
  await page.getByText("Successfully renamed account.").waitFor();
  await closed("boat").click();

  await action("Reveal Pubkey").click();
  const key = await page.getByText(/^tpub\w+$/).innerText();
  await closed("Primary Account").click();
  await action("Reveal Pubkey").click();
  // Exactly one key may be visible, and it must differ from that of "boat". Polling allows for the
  // time until the new key replaces the old one.
  await expect.poll(() => page.getByText(/^tpub\w+$/).allInnerTexts()).toEqual([expect.not.stringContaining(key)]);

  // This hides "boat", although "Primary Account" was opened last. A click needs a single match,
  // so the primary account can't offer such a button here.
  await action("Hide").click();
  await page.getByText("boat (hidden)").waitFor();
  // Leaving the screen and returning shows that the account stays hidden, and finds it collapsed
  // again.
  await goTo(page, "On-chain Transactions");
  await goTo(page, "Accounts");
  await closed("boat (hidden)").click();
  await action("Show").click();
  await closed("imported").waitFor();
  // `count` reads the page once without waiting, so an account must be awaited first.
  expect(await page.getByText("(hidden)").count()).toBe(0);
});
