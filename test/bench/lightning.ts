/**
 * Measures how much longer the page takes for a Lightning node with a long history than for one with a short history,
 * in the same browser.
 */
import { chromium } from "playwright-core";
import { build, type Rollup } from "vite";
import { findChromium } from "../../scripts/chromium.mjs";
import { printRatio } from "../speed.ts";
import type { MeasureLightning } from "./page/lightning.tsx";

// Functions passed to `evaluate` run in the page.
declare const measure: MeasureLightning;

const ROUNDS = 10;

const built = await build({
  configFile: false,
  // hides a warning: one of the packages contains a directive that a single script cannot keep
  logLevel: "error",
  define: { "process.env.NODE_ENV": '"production"' },
  build: {
    write: false,
    lib: { entry: "test/bench/page/lightning.tsx", formats: ["iife"], name: "lightning" },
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
} finally {
  await browser.close();
}
