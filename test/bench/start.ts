/**
 * Compares `npm start` without changes to an empty application that is started in the same way, and to Chromium alone
 * with an empty page: each from the command to the first paint. They are measured alternately, and the median of each
 * counts. Without a display all run headless.
 */
import { execFileSync, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import { setTimeout as pause } from "node:timers/promises";
import { type Browser, chromium } from "playwright-core";
import { launchBrowser, type Target } from "#shell/browser.ts";
import { ensureChromium } from "../../scripts/chromium.mjs";
import { printRatio } from "../speed.ts";

const ROUNDS = 11;
/** The delay before the time is read, because a connected debugger would slow the start down. */
const START_MS = 2500;

const hasDisplay = Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY);
const home = mkdtempSync(join(tmpdir(), "quelmont-bench-"));

/** Creates the smallest possible application. */
const makeEmptyApplication = (): string => {
  const folder = join(home, "empty");
  mkdirSync(folder);
  writeFileSync(join(folder, "package.json"), '{ "name": "empty", "version": "1.0.0", "main": "main.js" }');
  writeFileSync(join(folder, "empty.html"), "<!doctype html><title>Empty</title>.");
  writeFileSync(
    join(folder, "main.js"),
    `const { app, BrowserWindow } = require("electron");
     app.whenReady().then(() => new BrowserWindow().loadFile("empty.html"));`,
  );
  return folder;
};

/** The time of the page's first paint, in milliseconds since 1970; undefined before that. */
const painted = `performance.getEntriesByName("first-contentful-paint").map(
  ({ startTime }) => performance.timeOrigin + startTime)[0]`;

const untilPainted = async (look: () => Promise<number | undefined>): Promise<number> => {
  for (let tries = 0; tries < 60; tries++) {
    const time = await look();
    if (time) return time;
    await pause(250);
  }
  throw new Error("The page stays empty");
};

const startChromium = async (): Promise<number> => {
  const start = Date.now();
  const browser = launchBrowser({
    program: ensureChromium(),
    url: "data:text/html,<title>Empty</title>.",
    port: 9,
    headless: !hasDisplay,
    inspectable: false,
    hasGpu: hasDisplay,
  });
  await pause(START_MS);
  const page = await new Promise<Target>((found) => browser.onTarget(async (target) => found(target)));
  const time = await untilPainted(async () => {
    const { result } = await page.send("Runtime.evaluate", { expression: painted });
    return result.value;
  });
  await browser.end();
  return time - start;
};

/** Uses the protocol directly, because Playwright does not find frames that existed before it connected. */
const askPage = async (browser: Browser, file: string, expression: string): Promise<number | undefined> => {
  const session = await browser.newBrowserCDPSession();
  const { targetInfos } = await session.send("Target.getTargets");
  const page = targetInfos.find(({ url }) => url.endsWith(file));
  if (!page) return undefined;
  const { sessionId } = await session.send("Target.attachToTarget", { targetId: page.targetId });
  const answered = new Promise<string>((answer) => {
    session.on("Target.receivedMessageFromTarget", ({ message }) => answer(message));
  });
  const message = JSON.stringify({ id: 1, method: "Runtime.evaluate", params: { expression } });
  await session.send("Target.sendMessageToTarget", { sessionId, message });
  const { result } = JSON.parse(await answered);
  await session.detach();
  return result.result.value;
};

const startApplication = async (page: string, args: string[] = [], env: Record<string, string> = {}) => {
  const start = Date.now();
  const npm = spawn("npm", ["start", ...args], {
    // a process group of its own: npm does not pass signals on to its children
    detached: true,
    stdio: ["ignore", "ignore", "pipe"],
    env: { ...process.env, HOME: home, XDG_CONFIG_HOME: join(home, ".config"), QUELMONT_INSPECT: "1", ...env },
  });
  const closed = once(npm, "close");
  try {
    let endpoint = "";
    for await (const line of createInterface({ input: npm.stderr })) {
      endpoint = /^DevTools listening on (\S+)/.exec(line)?.[1] ?? "";
      if (endpoint) break;
    }
    npm.stderr.resume();
    await pause(START_MS);
    const browser = await chromium.connectOverCDP(endpoint);
    const time = await untilPainted(() => askPage(browser, page, painted));
    await browser.close();
    return time - start;
  } finally {
    process.kill(-(npm.pid as number), "SIGTERM");
    await closed;
  }
};

const median = (times: number[]): number => times.sort((a, b) => a - b)[times.length >> 1] as number;

const startQuelmont = () => startApplication("/dist/app.html");

try {
  // built first, because a start that rebuilds the shell opens Chromium twice
  execFileSync(process.execPath, ["scripts/build.mjs"]);
  const folder = makeEmptyApplication();
  // without the local network, so that only the page is started
  const startEmpty = () => startApplication("/empty.html", ["--", "--custombinpath=none"], { QUELMONT_FOLDER: folder });
  // the first start creates files that later ones use
  await startQuelmont();
  const ours: number[] = [];
  const empty: number[] = [];
  const alone: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    alone.push(await startChromium());
    empty.push(await startEmpty());
    ours.push(await startQuelmont());
  }
  printRatio("npm start, times the same with an empty page", median(ours) / median(empty));
  printRatio("npm start, times Chromium alone with an empty page", median(ours) / median(alone));
} finally {
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 100 });
}
