/** Tests all functions for managing a Trezor, on both models and by keyboard. */

import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import { expect, it } from "vitest";
import { handleDevice } from "#simnet/trezord/control.ts";
import { makeFirmware } from "#simnet/trezord/firmware.ts";
import { readMemory, writeMemory } from "#simnet/trezord/memory.ts";
import { checkAccessibility } from "#test/harness/accessibility.ts";
import { startApplication } from "#test/harness/application.ts";
import { flipSwitch, pressButton } from "#test/harness/keyboard.ts";
import { enterPin, enterWord } from "#test/harness/trezorPrompts.ts";
import { homeWith } from "#test/harness/wallet.ts";

const PIN = "4711";

// The steps form a chain: each starts from the state the one before left on the device, so a step
// can't be moved without checking its neighbours.
it.each(["1", "T"] as const)("manages a device of model %s", async (model) => {
  const home = await homeWith();
  const directory = join(home, ".quelmont-simnet");
  // Overrides only the model, version and backup flag in the stored memory, and does it before the
  // application starts. Version 2.6.0 is lower than the firmware installed at the end, so the
  // update shows.
  writeMemory({ ...readMemory(directory), model, version: [2, 6, 0], needsBackup: true }, directory);
  const quelmont = await startApplication({ args: ["--testnet"], home });
  const device = handleDevice(quelmont.trezorBridge);
  const page = await quelmont.walletPage();
  // Takes the last match, because Playwright rejects a wait on a locator that matches several
  // elements.
  const told = (text: string) => page.getByText(text).last().waitFor();

  await pressButton(page, "Setup a Trezor Wallet");
  await pressButton(page, "Device Setup");
  for (const section of ["Security", "Label and Homescreen", "Device Setup and Recovery", "Firmware Update"]) {
    await pressButton(page, section);
  }
  await checkAccessibility(page);

  await pressButton(page, "Backup Device");
  await told("Trezor device backed up.");
  await flipSwitch(page, "Enable PIN Protection");
  // Enabling the protection takes the PIN twice, while disabling it below takes it once.
  await enterPin(page, device, PIN);
  await enterPin(page, device, PIN);
  await told("Pin protection has been enabled in Trezor My Trezor");
  await flipSwitch(page, "Disable PIN Protection");
  await enterPin(page, device, PIN);
  await told("Pin protection has been disabled in Trezor My Trezor");
  await flipSwitch(page, "Enable Passphrase Protection");
  await page.getByRole("dialog").getByRole("button", { name: "Close" }).press("Enter");
  await told("Passphrase protection has been enabled in Trezor My Trezor");
  await flipSwitch(page, "Enable Passphrase On Device Protection");
  // The same switch ends differently: model T enables the setting, model 1 answers with a refusal.
  await told(
    model === "T"
      ? "Passphrase on device has been enabled in Trezor My Trezor"
      : "Passphrases can't be entered on this model",
  );
  await pressButton(page, "Use Tavrel Symbol on homescreen");
  await told("Trezor home screen successfully changed");
  await page.getByLabel("Trezor Device Label").fill("Savings");
  await pressButton(page, "Change Label");
  await told("Changed label on selected Trezor to Savings");

  await pressButton(page, "Wipe Device");
  await told("Trezor device wiped");
  await pressButton(page, "Recover Device");
  // The repeated text ends with a space, so the split gives 23 times "abandon" and then "art", 24
  // words without an empty one.
  const words = `${"abandon ".repeat(23)}art`.split(" ");
  // Iterating over the string gives two passes; its letters are unused, and both calls get the
  // whole list.
  for (const _ of "ab") await enterWord(page, device, words);
  // each word takes seconds, so only two are entered
  await page.getByRole("dialog").press("Escape");
  await told("Cancelled");
  await pressButton(page, "Initialize Device");
  await told("Trezor device initialized with new seed");

  const firmware = join(home, "firmware.bin");
  // The image is built for the model under test.
  await writeFile(firmware, makeFirmware({ model, version: [2, 7, 1] }));
  await device.change({ isInBootloader: true });
  // in bootloader mode the device has no label, so the form is reset
  await page.getByText("New TAV Trezor", { exact: true }).waitFor();
  // The sections opened at the start don't carry over to the reset form, so these are opened
  // again.
  await pressButton(page, "Device Setup");
  await pressButton(page, "Firmware Update");
  await page.getByLabel("Path to firmware file").fill(firmware);
  await pressButton(page, "Update Firmware");
  await quelmont.answerConfirmation("Accept");
  await told("Firmware updated on Trezor device");
  // Asks the device itself, as the notice alone doesn't show which version it now has.
  await expect.poll(async () => (await device.look()).version).toEqual([2, 7, 1]);
});
