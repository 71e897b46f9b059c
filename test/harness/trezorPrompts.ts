/** Answers the application's prompts for a Trezor with the data on the device's display. */
import type { Frame } from "playwright-core";
import { expect } from "vitest";
import { type handleDevice, placesOf } from "#simnet/trezord/control.ts";
import { pressButton } from "./keyboard.ts";

type Device = ReturnType<typeof handleDevice>;

export const enterPin = async (page: Frame, device: Device, pin: string): Promise<void> => {
  await page.getByRole("dialog", { name: "Enter PIN" }).waitFor();
  const { matrix } = (await device.look()).display;
  for (const place of placesOf(pin, matrix!)) await pressButton(page, place);
  await pressButton(page, "Continue");
  await page.getByRole("dialog").waitFor({ state: "hidden" });
};

/** Enters the recovery word that the device asks for. */
export const enterWord = async (page: Frame, device: Device, words: readonly string[]): Promise<void> => {
  const field = page.getByRole("dialog").getByRole("combobox");
  await expect.poll(() => field.isEnabled()).toBe(true);
  const [line] = (await device.look()).display.lines;
  const word = words[Number(/\d+/.exec(line!)) - 1]!;
  await field.pressSequentially(word);
  await page.getByRole("option", { name: word, exact: true }).waitFor();
  // once to choose the suggestion, once to continue
  await field.press("Enter");
  await field.press("Enter");
  await expect.poll(() => field.isDisabled()).toBe(true);
};
