/** Controls a page by keyboard. */
import type { Frame } from "playwright-core";
import { expect } from "vitest";

/** Flips a switch once it isn't busy. */
export const flipSwitch = async (page: Frame, name: string): Promise<void> => {
  const control = page.getByRole("switch", { name, exact: true });
  await expect.poll(() => control.getAttribute("aria-busy")).toBeNull();
  await control.press("Space");
};

/** Presses a button once it is enabled. */
export const pressButton = async (page: Frame, name: string | RegExp): Promise<void> => {
  const button = page.getByRole("button", { name, exact: true });
  await expect.poll(() => button.isEnabled()).toBe(true);
  await button.press("Enter");
};
