/**
 * What `npm start` takes when nothing changed, against an empty page in the same Chromium: both from the command to the
 * first picture. They take turns, and the median of each counts. Without a display both run without a window.
 */
import { execFileSync, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import { setTimeout as pause } from "node:timers/promises";
import { type Browser, chromium } from "playwright-core";
import { launchBrowser, type Target } from "#shell/browser.ts";
import { ensureChromium } from "../../scripts/chromium.mjs";
import { printRatio } from "../speed.ts";

const ROUNDS = 11;
/** Whoever looks at a start slows it down: both are left alone for so long. */
const START_MS = 2500;

const hasDisplay = Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY);
const home = mkdtempSync(join(tmpdir(), "quelmont-bench-"));

/** When the page was first painted, in milliseconds since 1970; nothing before that. */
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

const startEmptyPage = async (): Promise<number> => {
  const start = Date.now();
  const browser = launchBrowser({
    program: ensureChromium(),
    url: "data:text/html,<title>Empty</title>.",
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

/** Playwright finds no frames that were there before it came, but passes messages on to them. */
const askWalletPage = async (browser: Browser, expression: string): Promise<number | undefined> => {
  const session = await browser.newBrowserCDPSession();
  const { targetInfos } = await session.send("Target.getTargets");
  const page = targetInfos.find(({ url }) => url.endsWith("/dist/app.html"));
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

const startApplication = async (): Promise<number> => {
  const start = Date.now();
  const npm = spawn("npm", ["start"], {
    // a group of its own: npm doesn't tell its children that it was ended
    detached: true,
    stdio: ["ignore", "ignore", "pipe"],
    env: { ...process.env, HOME: home, XDG_CONFIG_HOME: join(home, ".config"), QUELMONT_INSPECT: "1" },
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
    const time = await untilPainted(() => askWalletPage(browser, painted));
    await browser.close();
    return time - start;
  } finally {
    process.kill(-(npm.pid as number), "SIGTERM");
    await closed;
  }
};

const median = (times: number[]): number => times.sort((a, b) => a - b)[times.length >> 1] as number;

try {
  // a start that builds the shell anew has two Chromiums, one after the other
  execFileSync(process.execPath, ["scripts/build.mjs"]);
  // the first one makes what later ones find
  await startApplication();
  const ours: number[] = [];
  const empty: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    empty.push(await startEmptyPage());
    ours.push(await startApplication());
  }
  printRatio("npm start, times the start of an empty page", median(ours) / median(empty));
} finally {
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 100 });
}
