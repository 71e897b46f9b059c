import axe from "axe-core";
import type { Frame } from "playwright-core";
import { expect } from "vitest";

/** Checks the visible page for accessibility problems. */
export const checkAccessibility = async (page: Frame): Promise<void> => {
  await page.evaluate(axe.source);
  const { violations } = (await page.evaluate("axe.run()")) as axe.AxeResults;
  expect(violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`))).toEqual([]);
};
