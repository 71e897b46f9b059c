/**
 * Compares `npm start` to an application with an empty window that is started in the same way: each from the command to
 * the first paint. They are measured alternately, and the median of each counts.
 */
import { execFileSync, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import { setTimeout as pause } from "node:timers/promises";
import { type Browser, chromium } from "playwright-core";
import { makeInspectableElectron } from "#test/harness/desktop.ts";
import { until } from "#test/harness/waiting.ts";
import { printRatio } from "../speed.ts";

const ROUNDS = 11;
/** The delay before the time is read, because a connected debugger would slow the start down. */
const START_MS = 2500;

const home = mkdtempSync(join(tmpdir(), "quelmont-bench-"));

/** The time of a page's first paint, in milliseconds since 1970; undefined before that. */
const painted = `performance.getEntriesByName("first-contentful-paint").map(
  ({ startTime }) => performance.timeOrigin + startTime)[0]`;

const measureStart = async (file: string, args: string[] = [], env: Record<string, string> = {}): Promise<number> => {
  const start = Date.now();
  const npm = spawn("npm", ["start", ...args], {
    // a process group of its own: npm does not pass signals on to its children
    detached: true,
    stdio: ["ignore", "ignore", "pipe"],
    env: { ...process.env, HOME: home, XDG_CONFIG_HOME: join(home, ".config"), ...electron, ...env },
  });
  const closed = once(npm, "close");
  let browser: Browser | undefined;
  try {
    let endpoint = "";
    for await (const line of createInterface({ input: npm.stderr })) {
      endpoint = /^DevTools listening on (\S+)/.exec(line)?.[1] ?? "";
      if (endpoint) break;
    }
    npm.stderr.resume();
    await pause(START_MS);
    browser = await chromium.connectOverCDP(endpoint);
    const pages = browser.contexts().flatMap((context) => context.pages());
    const page = pages.find((one) => one.url().endsWith(file));
    const time = await until("the first paint", () => page?.evaluate<number | undefined>(painted));
    return time - start;
  } finally {
    process.kill(-(npm.pid as number), "SIGTERM");
    await closed;
    await browser?.close();
  }
};

const median = (times: number[]): number => times.sort((a, b) => a - b)[times.length >> 1] as number;

const electron = await makeInspectableElectron(home);
try {
  execFileSync(process.execPath, ["scripts/build.mjs"]);
  const startQuelmont = () => measureStart("/dist/app.html");
  // without the local network, so that only the window is opened
  const startEmpty = () =>
    measureStart("/empty.html", ["--", "--custombinpath=none"], { QUELMONT_FOLDER: "test/emptyApplication" });
  // the first start creates files that later ones use
  await startQuelmont();
  const ours: number[] = [];
  const empty: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    empty.push(await startEmpty());
    ours.push(await startQuelmont());
  }
  printRatio("npm start, times the same with an empty window (at most 1.6)", median(ours) / median(empty));
} finally {
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 100 });
}
