/** Makes Electron inspectable, and connects Playwright to its pages. */
import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import { type Browser, chromium } from "playwright-core";
import { ensureElectron } from "../../scripts/electron.mjs";
import { until } from "./waiting.ts";

/**
 * Writes an `electron` into a folder that Playwright can connect to. Returns the environment that makes `npm start` use
 * it.
 */
export const makeInspectableElectron = async (folder: string, ...switches: string[]) => {
  const command = [await ensureElectron({ isLocal: true }), "--remote-debugging-port=0", ...switches];
  const quoted = command.map((word) => `'${word}'`).join(" ");
  await writeFile(join(folder, "electron"), `#!/bin/sh\nexec ${quoted} "$@"\n`, { mode: 0o755 });
  return { ELECTRON_OVERRIDE_DIST_PATH: folder };
};

/** The address for Playwright, once Electron has printed it. */
export const findEndpoint = (output: string): string | undefined => /DevTools listening on (ws:\S+)/.exec(output)?.[1];

const listPages = async (endpoint: string): Promise<{ type: string; url: string }[]> => {
  const targets = await (await fetch(`http://${new URL(endpoint).host}/json/list`)).json();
  return targets.filter(({ type, url }: { type: string; url: string }) => type === "page" && url);
};

/**
 * Connects Playwright once Electron has loaded this many pages: it misses a page that appears while it connects or while
 * the test blocks its process, and then waits for it for ever.
 */
export const connectToPages = async (endpoint: string, count: number): Promise<Browser> => {
  await until(`${count} pages in Electron`, async () => (await listPages(endpoint)).length >= count || undefined);
  return chromium.connectOverCDP(endpoint);
};
