/** Runs a benchmark's module in an empty page, without the application. */
import type { Page } from "playwright-core";
import { build, type Rollup } from "vite";
import { openBrowser } from "../../../scripts/browser.mjs";

/** `entry` is the module's path from the repository's root. */
export const measureInPage = async (entry: string, measure: (page: Page) => Promise<void>): Promise<void> => {
  const built = await build({
    configFile: false,
    // hides a warning: one of the packages contains a directive that a single script cannot keep
    logLevel: "error",
    define: { "process.env.NODE_ENV": '"production"' },
    build: { write: false, lib: { entry, formats: ["iife"], name: "benchmark" } },
  });
  const files = ([built].flat() as Rollup.RollupOutput[]).flatMap(({ output }) => output);
  const browser = await openBrowser();
  try {
    const page = await browser.newPage();
    for (const file of files) {
      if (file.type === "chunk") await page.addScriptTag({ content: file.code });
      else if (file.fileName.endsWith(".css")) await page.addStyleTag({ content: String(file.source) });
    }
    await measure(page);
  } finally {
    await browser.close();
  }
};
