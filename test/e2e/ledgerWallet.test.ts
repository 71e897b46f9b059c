/** Uses a wallet whose keys are on the simulated Ledger, by keyboard. */
import { join } from "node:path";
import { expect, it } from "vitest";
import { controlNetwork } from "#simnet/control/client.ts";
import { ledgerOf } from "#simnet/ledger/owner.ts";
import { checkAccessibility } from "#test/harness/accessibility.ts";
import { startApplication } from "#test/harness/application.ts";
import { pressButton } from "#test/harness/keyboard.ts";
import { homeWith } from "#test/harness/wallet.ts";

/**
 * One test takes a wallet from set-up to a confirmed payment and changes the simulated device
 * through `ledger` between the keyboard steps. The device and the network control are both reached
 * through the same directory in the new home, which the application uses too. The payment form is
 * filled once, and Send is then pressed three times: the device refuses, is unplugged while it
 * asks, and at last confirms.
 */
const STRANGER = "TsR28UZRprhgQQhzWns2M6cAwchrNVvbYq2";

it("is created from the device, and sends payments that are confirmed on it", async () => {
  const home = await homeWith();
  const directory = join(home, ".quelmont-simnet");
  const ledger = ledgerOf(directory);
  ledger.change({ isPluggedIn: false });
  const quelmont = await startApplication({ args: ["--testnet"], home });
  const page = await quelmont.walletPage();

  await pressButton(page, "Setup a Ledger Wallet");
  await page.getByText("No Ledger is detected.").waitFor();
  await checkAccessibility(page);
  ledger.change({ isPluggedIn: true });
  await pressButton(page, "Connect to Ledger");
  const name = page.getByLabel("Wallet Name");
  await name.fill("cold");
  await checkAccessibility(page);
  await name.press("Enter");
  await pressButton(page, "Open Wallet");
  await pressButton(page, "Ask me later");

  const { network, mine, leave } = await controlNetwork({ directory });
  await mine();
  await page.getByRole("link", { name: "On-chain Transactions" }).press("Enter");
  await page.getByLabel("Amount").fill("400");
  await page.getByLabel("Send to").fill(STRANGER);

  ledger.change({ buttons: "refuse" });
  await pressButton(page, "Send");
  await page.getByText("denied by the user").waitFor();
  ledger.change({ buttons: "wait" });
  await pressButton(page, "Send");
  // Waits until the device is asking, so that unplugging it interrupts a pending confirmation and
  // not an earlier step.
  await expect.poll(() => ledger.display().isAsking).toBe(true);
  ledger.change({ isPluggedIn: false });
  await page.getByText("The device was disconnected.").waitFor();
  // Neither the refused nor the interrupted attempt may have reached the chain. This is checked
  // before the third attempt, which is meant to be sent.
  expect(network.chain.unmined.size).toBe(0);

  ledger.change({ isPluggedIn: true, buttons: "confirm" });
  await pressButton(page, "Send");
  await page.getByText("New Transaction, Sent").waitFor();
  // Compares what the device itself displayed, not what the page says.
  expect(ledger.display().confirmed).toContain(`400 TAV to ${STRANGER}`);
  leave();
});
