/**
 * Measures how much longer the page takes for a Lightning node with a long history than for one with a short history,
 * in the same browser.
 */
import { printRatio } from "../speed.ts";
import type { MeasureLightning } from "./page/lightning.tsx";
import { measureInPage } from "./page/openPage.ts";

// Functions passed to `evaluate` run in the page.
declare const measure: MeasureLightning;

const ROUNDS = 10;

await measureInPage("test/bench/page/lightning.tsx", async (page) => {
  const [long, short] = await page.evaluate((rounds) => measure([20_000, 100], rounds), ROUNDS);
  printRatio("time to open the Send tab with 20,000 payments / with 100 (at most 1.5)", long!.send / short!.send);
  printRatio(
    "time to open the Receive tab with 20,000 invoices / with 100 (at most 1.5)",
    long!.receive / short!.receive,
  );
  const [many, few] = await page.evaluate((rounds) => measure([30_000, 100], rounds), ROUNDS);
  printRatio(
    "time to find a node by one more letter among 30,000 / to open the Send tab (at most 1)",
    many!.search / few!.send,
  );
});
