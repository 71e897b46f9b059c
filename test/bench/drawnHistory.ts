/**
 * Measures how much longer the page takes for a list of 100,000 transactions than for one of 100, in the same browser.
 */
import { chromium } from "playwright-core";
import { build, type Rollup } from "vite";
import { findChromium } from "../../scripts/chromium.mjs";
import { printRatio } from "../speed.ts";
import type { MeasureHistories } from "./page/drawnHistory.tsx";

// Functions passed to `evaluate` run in the page.
declare const measure: MeasureHistories;

const ROUNDS = 10;

const built = await build({
  configFile: false,
  // hides a warning: one of the packages contains a directive that a single script cannot keep
  logLevel: "error",
  define: { "process.env.NODE_ENV": '"production"' },
  build: {
    write: false,
    lib: { entry: "test/bench/page/drawnHistory.tsx", formats: ["iife"], name: "history" },
  },
});
const files = ([built].flat() as Rollup.RollupOutput[]).flatMap(({ output }) => output);

const browser = await chromium.launch({ executablePath: findChromium() });
try {
  const page = await browser.newPage();
  for (const file of files) {
    if (file.type === "chunk") await page.addScriptTag({ content: file.code });
    else if (file.fileName.endsWith(".css")) await page.addStyleTag({ content: String(file.source) });
  }
  const [long, short] = await page.evaluate((rounds) => measure([100_000, 100], rounds), ROUNDS);
  printRatio("time to draw a history of 100,000 transactions / of 100 (at most 2)", long!.draw / short!.draw);
  printRatio("time to scroll it, 100,000 / 100 (at most 1.5)", long!.scroll / short!.scroll);
  printRatio("time to add a new transaction to it, 100,000 / 100 (at most 3)", long!.receive / short!.receive);
} finally {
  await browser.close();
}
