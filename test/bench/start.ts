/**
 * Compares the application's start to that of an empty Electron window: each from the start of Electron to the first
 * paint. They are measured alternately, and the median of each counts.
 */
import { execFileSync, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { createInterface } from "node:readline";
import { setTimeout as pause } from "node:timers/promises";
import { type Browser, chromium } from "playwright-core";
import { until } from "#test/harness/waiting.ts";
import { ensureElectron } from "../../scripts/electron.mjs";
import { printRatio } from "../speed.ts";

const ROUNDS = 15;
/** The delay before the time is read, because a connected debugger would slow the start down. */
const START_MS = 2500;

const home = mkdtempSync(join(tmpdir(), "quelmont-bench-"));
const electron = await ensureElectron({ isLocal: true });

/** The time of a page's first paint, in milliseconds since 1970; undefined before that. */
const painted = `performance.getEntriesByName("first-contentful-paint").map(
  ({ startTime }) => performance.timeOrigin + startTime)[0]`;

const measureStart = async (folder: string, file: string, ...args: string[]): Promise<number> => {
  const start = Date.now();
  const application = spawn(electron, ["--remote-debugging-port=0", folder, "--", ...args], {
    stdio: ["ignore", "ignore", "pipe"],
    // root can't use Electron's sandbox
    env: { ...process.env, HOME: home, QUELMONT_HOME: home, ELECTRON_DISABLE_SANDBOX: "1" },
  });
  const closed = once(application, "close");
  let browser: Browser | undefined;
  try {
    let endpoint = "";
    for await (const line of createInterface({ input: application.stderr })) {
      endpoint = /^DevTools listening on (\S+)/.exec(line)?.[1] ?? "";
      if (endpoint) break;
    }
    application.stderr.resume();
    await pause(START_MS);
    browser = await chromium.connectOverCDP(endpoint);
    const pages = browser.contexts().flatMap((context) => context.pages());
    const page = pages.find((one) => one.url().endsWith(file));
    const time = await until("the first paint", () => page?.evaluate<number | undefined>(painted));
    return time - start;
  } finally {
    application.kill("SIGTERM");
    await closed;
    await browser?.close();
  }
};

const median = (times: number[]): number => times.sort((a, b) => a - b)[times.length >> 1] as number;

try {
  execFileSync(process.execPath, ["scripts/build.mjs"]);
  const startQuelmont = () =>
    measureStart(resolve("build/app"), "/app.html", "--testnet", `--custombinpath=${resolve("build/simnet")}`);
  const startEmpty = () => measureStart(resolve("test/emptyApplication"), "/empty.html");
  // the first start creates files that later ones use
  await startQuelmont();
  const ours: number[] = [];
  const empty: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    empty.push(await startEmpty());
    ours.push(await startQuelmont());
  }
  printRatio(
    "time until the first screen / until an empty Electron window (at most 1.6)",
    median(ours) / median(empty),
  );
} finally {
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 100 });
}
