/** Waits for what a test can't be told of. */
import type { Locator } from "playwright-core";

/** Long enough for a busy machine. */
export const TIMEOUT_MS = 60_000;

export const until = async <T>(
  what: string,
  look: () => Promise<T | undefined> | T | undefined,
  timeoutMs = TIMEOUT_MS,
): Promise<T> => {
  const end = Date.now() + timeoutMs;
  for (;;) {
    const found = await look();
    if (found !== undefined) return found;
    if (Date.now() > end) throw new Error(`Waited ${timeoutMs / 1000} s in vain for ${what}`);
    await new Promise((resolve) => setTimeout(resolve, 25));
  }
};

/**
 * Clicks an element that has just appeared over a page. Until Chromium has painted it, the click would reach the page
 * below, and Playwright would report success.
 */
export const clickOverPage = async (control: Locator): Promise<void> => {
  await until(`the pointer to reach ${control}`, async () => {
    await control.evaluate((element: HTMLElement) => {
      element.onmousemove = () => {
        element.onmousemove = null;
      };
    });
    await control.hover();
    return (await control.evaluate((element: HTMLElement) => element.onmousemove === null)) || undefined;
  });
  await control.click();
};
