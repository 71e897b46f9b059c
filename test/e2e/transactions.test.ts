/** Coins that come and go, as the owner of a wallet sees it, on the local network. */
import { join } from "node:path";
import type { Frame, Locator } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { TestNetParams, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { checkEncode } from "#app/helpers/addresses.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { type Application, startApplication } from "#test/harness/application.ts";
import { homeWith, openNewWallet, PASSPHRASE } from "#test/harness/wallet.ts";

/** Addresses of nobody here. */
const OTHERS = [1, 2].map((byte) => checkEncode(new Uint8Array(20).fill(byte), TestNetParams.PubKeyHashAddrID));

/** The local network, whose blocks come only when the test wants them. */
const control = async (quelmont: Application) => {
  const network = await controlNetwork({ directory: join(quelmont.home, ".quelmont-simnet") });
  onTestFinished(() => network.leave());
  await network.change({ blockSeconds: 0 });
  return network;
};

const openTab = (page: Frame, name: string) => page.getByRole("tab", { name }).click();
const rows = (page: Frame) => page.getByRole("tabpanel").getByRole("link", { name: /TAV/ });
const goBack = (page: Frame) => page.getByRole("button", { name: "Back" }).click();

/** What a pair of the details says. */
const detail = (page: Frame, label: string): Locator =>
  page.locator("dl > div", { has: page.locator("dt", { hasText: label }) }).locator("dd");

it("receives coins, and sends them to one, to several, to an own account, and all", async () => {
  const quelmont = await startApplication({ home: await homeWith() });
  const page = await openNewWallet(quelmont);
  onTestFinished(() =>
    page
      .page()
      .screenshot({ path: "/tmp/transactions/e2e.png" })
      .then(() => {}),
  );
  const network = await control(quelmont);
  await page.getByRole("link", { name: "On-chain Transactions" }).click();

  await openTab(page, "Receive");
  const address = await page.getByText(/^Ts\w{33}$/).innerText();
  await page.getByLabel("Requested Amount").fill("50");
  await page.getByRole("button", { name: "QR code" }).click();
  await page.getByRole("img", { name: `tavrel:${address}?amount=50` }).waitFor();
  await page.getByRole("dialog").getByRole("button", { name: "Close" }).click();
  await network.pay(address, 50 * UNIT_DIVISOR);

  const received = rows(page).filter({ hasText: /^50\.00/ });
  await openTab(page, "History");
  await received.click();
  await page.getByText("Pending", { exact: true }).last().waitFor();
  for (const said of ["Mined, block awaiting approval", "1 confirmation", "2 confirmations"]) {
    await network.mine();
    await page.getByText(said, { exact: true }).waitFor();
  }
  await goBack(page);
  await openTab(page, "Receive");

  /** Sends what the form says, and opens the transaction that came of it. */
  const send = async (amount: RegExp) => {
    await page.getByRole("button", { name: "Send", exact: true }).click();
    await page.getByLabel("Private Passphrase").fill(PASSPHRASE);
    await page.getByRole("dialog").getByRole("button", { name: "Continue" }).click();
    await (await quelmont.confirmationView()).getByRole("button", { name: "Accept" }).click();
    // the form is ready for the next one
    await page.locator("#amountInput-0[value='']").waitFor();
    await openTab(page, "History");
    await rows(page).filter({ hasText: amount }).first().click();
    await detail(page, "Transaction fee").waitFor();
  };
  const newForm = async () => {
    await network.mine();
    await goBack(page);
    await openTab(page, "Send");
  };

  await openTab(page, "Send");
  await page.locator("#amountInput-0").fill("1.5");
  await page.locator("#addressInput-0").fill(OTHERS[0]!);
  await send(/^-1\.50/);
  expect(await detail(page, "To address").innerText()).toContain(OTHERS[0]);

  await newForm();
  await page.getByRole("button", { name: "Add output" }).click();
  for (const [index, other] of OTHERS.entries()) {
    await page.locator(`#amountInput-${index}`).fill(String(index + 2));
    await page.locator(`#addressInput-${index}`).fill(other);
  }
  await send(/^-5\.00/);
  for (const other of OTHERS) expect(await detail(page, "To address").innerText()).toContain(other);

  await newForm();
  await page.getByRole("button", { name: "Send funds to another account" }).click();
  await page.locator("#amountInput-0").fill("7");
  await send(/^-0\.00/);
  expect(await page.getByText("Non Wallet Outputs").locator("..").innerText()).toBe("Non Wallet Outputs");

  await newForm();
  await page.getByRole("button", { name: "Send all funds" }).click();
  await page.locator("#addressInput-0").fill(OTHERS[1]!);
  await send(/^-54\d\.\d/);
  await page.getByRole("button", { name: /^Total Balance: 0\.00/ }).waitFor();
}, 180_000);
