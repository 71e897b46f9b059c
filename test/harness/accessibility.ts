import axe from "axe-core";
import type { Frame } from "playwright-core";
import { expect } from "vitest";

/** Checks the visible page for accessibility problems. While a screen fades in, its texts lack contrast. */
export const checkAccessibility = async (page: Frame): Promise<void> => {
  await page.evaluate(axe.source);
  const findProblems = async () => {
    const { violations } = (await page.evaluate("axe.run()")) as axe.AxeResults;
    return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
  };
  await expect.poll(findProblems).toEqual([]);
};
