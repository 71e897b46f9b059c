/** Uses a wallet whose keys are on the simulated Trezor, by keyboard. */
import { join } from "node:path";
import type { Frame } from "playwright-core";
import { expect, it } from "vitest";
import { controlNetwork } from "#simnet/control/client.ts";
import { handleDevice } from "#simnet/trezord/control.ts";
import { readMemory, writeMemory } from "#simnet/trezord/memory.ts";
import { checkAccessibility } from "#test/harness/accessibility.ts";
import { startApplication } from "#test/harness/application.ts";
import { flipSwitch, pressButton } from "#test/harness/keyboard.ts";
import { enterPin } from "#test/harness/trezorPrompts.ts";
import { homeWith } from "#test/harness/wallet.ts";

/**
 * Receives the payment, and must appear in full in the text that the device confirmed.
 */
const STRANGER = "TsR28UZRprhgQQhzWns2M6cAwchrNVvbYq2";
const PIN = "4711";

/**
 * The link comes first, because the tab belongs to the page it opens. Both are pressed with Enter,
 * to stay with the keyboard.
 */
const openTab = async (page: Frame, link: string, tab: string) => {
  await page.getByRole("link", { name: link }).press("Enter");
  await page.getByRole("tab", { name: tab }).press("Enter");
};

it("is created from the device, and sends and signs what is confirmed on it", async () => {
  const home = await homeWith();
  const directory = join(home, ".quelmont-simnet");
  // Unplugged before the start, so that the page first shows its notice about a missing device.
  writeMemory({ ...readMemory(directory), isPluggedIn: false }, directory);
  const quelmont = await startApplication({ args: ["--testnet"], home, env: { QUELMONT_TREZOR_UDEV_RULES: "/none" } });
  const device = handleDevice(quelmont.trezorBridge);
  const page = await quelmont.walletPage();

  await pressButton(page, "Setup a Trezor Wallet");
  await page.getByText("No Trezor is detected.").waitFor();
  await page.getByText("Udev rules were not found").waitFor();
  await checkAccessibility(page);
  // leaving the page and returning immediately must not disconnect the device
  await pressButton(page, "Back");
  await pressButton(page, "Setup a Trezor Wallet");
  // While the change is rejected, the catch turns it into undefined and the poll tries again,
  // until the device can be plugged in.
  await expect.poll(() => device.change({ isPluggedIn: true }).catch(() => undefined)).toBeDefined();
  const name = page.getByLabel("Wallet Name");
  await name.fill("cold");
  await checkAccessibility(page);
  await name.press("Enter");
  await pressButton(page, "Open Wallet");
  await pressButton(page, "Ask me later");

  await openTab(page, "settings", "Trezor");
  await flipSwitch(page, "Enable PIN Protection");
  await enterPin(page, device, PIN);
  await enterPin(page, device, PIN);
  await page.getByText("Pin protection has been enabled in Trezor My Trezor").waitFor();
  await checkAccessibility(page);
  // Unplugging and plugging in again must make the notice appear and vanish without any action in
  // the page.
  await device.change({ isPluggedIn: false });
  await page.getByText("No Trezor is detected.").waitFor();
  await device.change({ isPluggedIn: true });
  await page.getByText("No Trezor is detected.").waitFor({ state: "hidden" });

  // Uses the directory that also holds the device's memory, so the test controls the network this
  // application runs on.
  const { network, mine, leave } = await controlNetwork({ directory });
  await mine();
  await openTab(page, "On-chain Transactions", "Send");
  await page.getByLabel("Amount").fill("400");
  await page.getByLabel("Send to").fill(STRANGER);

  // The same payment is tried three times: refused on the device, interrupted by unplugging, and
  // finally confirmed.
  await device.change({ buttons: "refuse" });
  await pressButton(page, "Send");
  // The device was plugged in again since its last PIN entry, so it asks for the PIN here. The
  // next attempt needs none, as the device stayed connected.
  await enterPin(page, device, PIN);
  await page.getByText("Action cancelled by user").waitFor();
  await device.change({ buttons: "wait" });
  await pressButton(page, "Send");
  // The device must be waiting for a button when it is unplugged; unplugging earlier would test
  // another case.
  await expect.poll(async () => (await device.look()).display.isAsking).toBe(true);
  await device.change({ isPluggedIn: false });
  await page.getByText("The device was disconnected").waitFor();
  // Neither the refused nor the interrupted attempt may have left a transaction with the network.
  expect(network.chain.unmined.size).toBe(0);

  await device.change({ isPluggedIn: true, buttons: "confirm" });
  // the application detects the device a moment later, and shows an error until then
  const isAsked = async () => {
    // Each poll presses the button again and gives the PIN dialog ten seconds. A timeout becomes
    // false instead of an error, so the poll goes on.
    await pressButton(page, "Send");
    const dialog = page.getByRole("dialog", { name: "Enter PIN" });
    return dialog.waitFor({ timeout: 10_000 }).then(
      () => true,
      () => false,
    );
  };
  await expect.poll(isAsked).toBe(true);
  await enterPin(page, device, PIN);
  await page.getByText("New Transaction, Sent").waitFor();
  // Compares the text confirmed on the device, not the page's, since that is what the user agrees
  // to: the amount and the recipient.
  expect((await device.look()).confirmed[0]).toContain(`400 TAV\nto\n${STRANGER}`);
  await mine();
  leave();

  await openTab(page, "On-chain Transactions", "Receive");
  await page.getByText("Caution! Hardware wallets cannot spend").waitFor();
  const address = await page.getByText(/^Ts\w+$/).innerText();
  await openTab(page, "Privacy and Security", "Security Center");
  const text = (label: string) => page.getByRole("textbox", { name: label });
  await text("Address").first().fill(address);
  await text("Message").fill("The car is yours.");
  const sign = page.getByRole("button", { name: "Sign Message" }).last();
  // Playwright's press doesn't wait for a button to be enabled, so Enter could be lost without
  // this.
  await expect.poll(() => sign.isEnabled()).toBe(true);
  await sign.press("Enter");
  const signature = await page.locator("#signature").innerText();
  await page.getByRole("button", { name: "Verify Message" }).press("Enter");
  // The form for verifying has its own fields, so address and message are entered again, exactly
  // as signed.
  await text("Address").first().fill(address);
  await text("Signature").fill(signature);
  await text("Message").fill("The car is yours.");
  // The button that opened this form has the same name, so the last one is the form's own.
  await page.getByRole("button", { name: "Verify Message" }).last().press("Enter");
  await page.getByText("Valid Signature", { exact: true }).waitFor();
});
