/**
 * Measures how much longer the page takes for a list of 100,000 transactions than for one of 100, in the same browser.
 */
import { printRatio } from "../speed.ts";
import type { MeasureHistories } from "./page/drawnHistory.tsx";
import { measureInPage } from "./page/openPage.ts";

// Functions passed to `evaluate` run in the page.
declare const measure: MeasureHistories;

const ROUNDS = 10;

await measureInPage("test/bench/page/drawnHistory.tsx", async (page) => {
  const [long, short] = await page.evaluate((rounds) => measure([100_000, 100], rounds), ROUNDS);
  printRatio("time to draw a history of 100,000 transactions / of 100 (at most 2)", long!.draw / short!.draw);
  printRatio("time to scroll it, 100,000 / 100 (at most 1.5)", long!.scroll / short!.scroll);
  printRatio("time to add a new transaction to it, 100,000 / 100 (at most 3)", long!.receive / short!.receive);
});
