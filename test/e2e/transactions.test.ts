/** Sends and receives coins on the local network. */
import { join } from "node:path";
import type { Frame, Locator } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { TestNetParams, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { checkEncode } from "#app/helpers/addresses.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { type Application, startApplication } from "#test/harness/application.ts";
import { homeWith, homeWithWallet, openWallet, PASSPHRASE, restoreWallet } from "#test/harness/wallet.ts";

/** Addresses that belong to no wallet here. */
const OTHERS = [1, 2].map((byte) => checkEncode(new Uint8Array(20).fill(byte), TestNetParams.PubKeyHashAddrID));

/** The local network, which mines blocks only when the test requests them. */
const control = async (quelmont: Application) => {
  // The directory belongs to the application's home, so the application must have been started
  // before this is called.
  const network = await controlNetwork({ directory: join(quelmont.home, ".quelmont-simnet") });
  onTestFinished(() => network.leave());
  await network.change({ blockSeconds: 0 });
  return network;
};

const openTab = (page: Frame, name: string) => page.getByRole("tab", { name }).click();
/**
 * Finds the transactions by the unit in their amount. The locator searches anew at each use, so it
 * follows the list as it changes.
 */
const rows = (page: Frame) => page.getByRole("tabpanel").getByRole("link", { name: /TAV/ });
const goBack = (page: Frame) => page.getByRole("button", { name: "Back" }).click();

/** The value of a labelled field in the transaction's details. */
const detail = (page: Frame, label: string): Locator =>
  page.locator("dl > div", { has: page.locator("dt", { hasText: label }) }).locator("dd");

it("receives coins, and sends them to one address, to several, to an own account, and all at once", async () => {
  const quelmont = await startApplication({ home: await homeWithWallet() });
  const page = await openWallet(quelmont);
  const network = await control(quelmont);
  await page.getByRole("link", { name: "On-chain Transactions" }).click();

  await openTab(page, "Receive");
  const address = await page.getByText(/^Ts\w{33}$/).innerText();
  await page.getByRole("button", { name: "Copy", exact: true }).click();
  // Read through the application's own bridge and polled, as the click may return before the copy
  // is made.
  await expect.poll(() => page.evaluate("wallet.readFromClipboard()")).toBe(address);
  await page.getByLabel("Requested Amount").fill("50");
  await page.getByRole("button", { name: "QR code" }).click();
  // A QR code can't be read as text, but the image's accessible name holds the encoded address
  // with the amount.
  await page.getByRole("img", { name: `tavrel:${address}?amount=50` }).waitFor();
  await page.getByRole("dialog").getByRole("button", { name: "Close" }).click();
  await network.pay(address, 50 * UNIT_DIVISOR);

  // Payments begin with a minus sign, so a row that starts with "50.00" was received. Nothing
  // matches yet; the click below waits until the row appears.
  const received = rows(page).filter({ hasText: /^50\.00/ });
  await openTab(page, "History");
  await received.click();
  await page.getByText("Pending", { exact: true }).last().waitFor();
  // One block is mined per message. The first block still awaits approval and doesn't count as a
  // confirmation, so "2 confirmations" takes three blocks.
  for (const said of ["Mined, block awaiting approval", "1 confirmation", "2 confirmations"]) {
    await network.mine();
    await page.getByText(said, { exact: true }).waitFor();
  }
  await goBack(page);
  await openTab(page, "Receive");

  /** Submits the send form, and opens the new transaction. */
  const send = async (amount: RegExp) => {
    await page.getByRole("button", { name: "Send", exact: true }).click();
    await page.getByLabel("Private Passphrase").fill(PASSPHRASE);
    await page.getByRole("dialog").getByRole("button", { name: "Continue" }).click();
    await quelmont.answerConfirmation("Accept");
    // the form is empty again
    await page.locator("#amountInput-0[value='']").waitFor();
    // An empty amount shows that sending is finished, so the tab is changed only after that.
    await openTab(page, "History");
    await rows(page).filter({ hasText: amount }).first().click();
    // The fee appears with the transaction's details, so callers can read the other fields without
    // waiting.
    await detail(page, "Transaction fee").waitFor();
  };
  // Expects the details of a transaction to be open, as `send` leaves them. The block confirms the
  // last payment, so that the next one doesn't build on an unmined one.
  const newForm = async () => {
    await network.mine();
    await goBack(page);
    await openTab(page, "Send");
  };

  await openTab(page, "Send");
  await page.locator("#amountInput-0").fill("1.5");
  await page.locator("#addressInput-0").fill(OTHERS[0]!);
  // The amount shown includes the fee and is a little more than 1.5, so the pattern fixes just its
  // beginning.
  await send(/^-1\.50/);
  expect(await detail(page, "To address").innerText()).toContain(OTHERS[0]);

  await newForm();
  await page.getByRole("button", { name: "Add output" }).click();
  for (const [index, other] of OTHERS.entries()) {
    // The outputs get 2 and 3, so the row below must start with −5.00.
    await page.locator(`#amountInput-${index}`).fill(String(index + 2));
    await page.locator(`#addressInput-${index}`).fill(other);
  }
  await send(/^-5\.00/);
  for (const other of OTHERS) expect(await detail(page, "To address").innerText()).toContain(other);

  await newForm();
  await page.getByRole("button", { name: "Send funds to another account" }).click();
  await page.locator("#amountInput-0").fill("7");
  // A transfer between own accounts costs the wallet nothing but the fee, which is too small to
  // show in the first two decimals.
  await send(/^-0\.00/);
  // The section's whole text is its heading, so the transaction has no output outside the wallet.
  expect(await page.getByText("Non Wallet Outputs").locator("..").innerText()).toBe("Non Wallet Outputs");

  await newForm();
  await page.getByRole("button", { name: "Send all funds" }).click();
  await page.locator("#addressInput-0").fill(OTHERS[1]!);
  // Of the wallet's 500 and the 50 received, 1.5 and 5 are spent: 543.5 is left, less the fees.
  // The amount isn't filled in, since the form sends everything.
  await send(/^-54\d\.\d/);
  await page.getByRole("button", { name: /^Total Balance: 0\.00/ }).waitFor();
});

it("pays once, although the daemon's answer is lost or the payment is sent a second time", async () => {
  const quelmont = await startApplication({ home: await homeWithWallet() });
  const page = await openWallet(quelmont);
  const network = await control(quelmont);
  await page.getByRole("link", { name: "On-chain Transactions" }).click();
  await openTab(page, "Send");
  const publish = { program: "vavidurid", call: "PublishTransaction" };
  // Kept outside `pay`, because the repeated payment below presses this button without filling in
  // the form.
  const send = page.getByRole("button", { name: "Send", exact: true });
  const pay = async (amount: string) => {
    // the row of the last payment may still be leaving
    await expect.poll(() => page.locator("#amountInput-0").count()).toBe(1);
    await page.locator("#amountInput-0").fill(amount);
    await page.locator("#addressInput-0").fill(OTHERS[0]!);
    await send.click();
    await page.getByLabel("Private Passphrase").fill(PASSPHRASE);
    await page.getByRole("dialog").getByRole("button", { name: "Continue" }).click();
    await quelmont.answerConfirmation("Accept");
  };

  // The payment itself takes place, but the application doesn't learn of it. It must find out that
  // the transaction was sent, and a count of 1 shows that it didn't pay again.
  await network.loseNextAnswer(publish);
  await pay("7");
  await page.getByText("The transaction was sent.").waitFor();
  expect(network.network.chain.unmined.size).toBe(1);

  // a click on a notice doesn't close a dialog; a notice stays as long as the mouse is over it
  const notice = page.getByText("New Transaction, Sent");
  // The mouse stays over the notice until it is clicked. The dialog is opened by the keyboard, as
  // moving the mouse to its button would let the notice disappear.
  await notice.hover();
  await page.getByRole("button", { name: "List UTXOs" }).press("Enter");
  await page.getByRole("dialog").waitFor();
  await notice.click();
  // Waits for the dialog to receive the key, so it would fail if the click on the notice had
  // closed it.
  await page.getByRole("dialog").press("Escape");
  await page.getByRole("dialog").waitFor({ state: "detached" });

  // After this error the application can't tell whether the payment went out. It must say so and
  // keep the transaction for another attempt.
  await network.refuseNext(publish, "no peers");
  await pay("8");
  await page.getByText("This transaction may have been sent.").waitFor();
  // the balance changes, for which the form would otherwise build another transaction
  await network.mine(2);
  // No passphrase is asked for this time, because the transaction that is already signed is sent
  // again.
  await send.click();
  await page.getByText("The transaction was sent.").waitFor();
  // The two blocks have mined the payment of 7, so the one left is that of 8. A newly built
  // transaction beside it would make 2.
  expect(network.network.chain.unmined.size).toBe(1);
});

const SEED = "5e".repeat(32);
const TRANSACTIONS = 1500;

/** Opens the wallet of a seed that has a history already. */
const openOldWallet = async (quelmont: Application) => {
  const page = await restoreWallet(quelmont, SEED);
  // the generated wallet has tickets that no VSP knows
  for (const step of ["Process Managed Tickets", "Process Unmanaged Tickets"]) {
    // Both steps have a "Skip" button. Waiting for the title keeps the second click from hitting
    // the first step again.
    await page.getByText(step).waitFor();
    await page.getByRole("button", { name: "Skip" }).click();
  }
  return page;
};

it("scrolls, filters and searches a long history", async () => {
  const quelmont = await startApplication({ home: await homeWith() });
  const network = await control(quelmont);
  // Must precede `openOldWallet`, so that the restored wallet finds the 1500 transactions.
  await network.fill({ seed: SEED, transactions: TRANSACTIONS, days: 300 });
  const page = await openOldWallet(quelmont);
  await page.getByRole("link", { name: "On-chain Transactions" }).click();
  await openTab(page, "History");
  const search = page.getByPlaceholder("Filter by Address or Hash");
  // Expects a transaction's details to be open, where the first link is its hash.
  const hashInView = async () => page.locator("dl a").first().innerText();

  const newest = await rows(page).first().innerText();
  await page.getByRole("button", { name: "EyeFilterMenu" }).first().click();
  await page.getByRole("button", { name: "Oldest" }).click();
  // The list is sorted anew some time after the click, so the test waits until another row has
  // taken the first place.
  await expect.poll(() => rows(page).first().innerText()).not.toBe(newest);
  await rows(page).first().click();
  const oldest = await hashInView();
  await goBack(page);

  await page.getByRole("button", { name: "EyeFilterMenu" }).first().click();
  await page.getByRole("button", { name: "Newest" }).click();
  await expect.poll(() => rows(page).first().innerText()).toBe(newest);
  // 30 characters from the middle of the hash, in capitals: the search must find parts and ignore
  // case.
  await search.fill(oldest.slice(10, 40).toUpperCase());
  // The count below doesn't wait, so the end of the list must be reached first, or rows still to
  // come could be missed.
  await page.getByText("No more transactions.").waitFor();
  expect(await rows(page).count()).toBe(1);
  await rows(page).click();
  expect(await hashInView()).toBe(oldest);
  await goBack(page);

  await search.fill("");
  const list = rows(page).first().locator("xpath=ancestor::*[contains(@class, 'list')]");
  // The full list must be back before it is scrolled; the single row found by the search would
  // leave nothing to scroll.
  await expect.poll(() => rows(page).first().innerText()).toBe(newest);
  await list.evaluate((element) => element.scrollTo(0, 20_000));
  // The first row in the document is no longer the newest, so rows far out of view are taken out
  // of it.
  await expect.poll(() => rows(page).first().innerText()).not.toBe(newest);
  // An element handle stays with this one element, whereas a locator would search again and could
  // find a different row after the return.
  const row = (await rows(page).nth(15).elementHandle())!;
  await row.press("Enter");
  await page.getByText("I/O Details").waitFor();
  await page.getByRole("button", { name: "Back" }).press("Enter");
  // Compares the elements themselves: going back must bring the very same row into focus, not a
  // new one with equal text.
  expect(await row.evaluate((element) => element === document.activeElement)).toBe(true);
  // The position is unchanged to the pixel, so opening a transaction doesn't lose the reader's
  // place in the history.
  expect(await list.evaluate((element) => element.scrollTop)).toBe(20_000);
});
