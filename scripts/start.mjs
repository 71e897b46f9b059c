/**
 * `npm start`: installs and builds what is missing, then opens the application on Electron. Arguments after `--` are
 * passed to the application.
 */
import "./environment.mjs";
import { spawn } from "node:child_process";
import { once } from "node:events";
import { readFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { openDisplay } from "./display.mjs";
import { ensureElectron, explainFailedStart } from "./electron.mjs";
import { installPackages } from "./packages.mjs";
import { MissingProgram } from "./programs.mjs";

const root = dirname(dirname(fileURLToPath(import.meta.url)));
const folder = process.env.QUELMONT_FOLDER ?? join(root, "build/app");

/** Tests build once before they start any application. */
const build = async () => (process.env.QUELMONT_BUILT === "1" ? [] : (await import("./build.mjs")).buildAll());

/** The same key press in a terminal can arrive twice within this time. A later one ends the application at once. */
const SAME_SIGNAL_MS = 500;

/** If a signal ends Electron within this time, it has not opened a window. */
const START_MS = 10_000;

/**
 * Runs Electron until it exits, and returns its exit code.
 * @param {string} program
 * @param {string[]} args
 */
const runElectron = async (program, args) => {
  const env = { ...process.env, ...(await openDisplay()) };
  // Electron refuses to start as root with its sandbox enabled
  if (process.getuid?.() === 0) env.ELECTRON_DISABLE_SANDBOX = "1";
  // a session of its own, so that a terminal's signals reach it only through this process, and only once
  const child = spawn(program, args, { stdio: "inherit", env, detached: process.platform !== "win32" });
  let stoppedAt = 0;
  const stop = () => {
    // npm passes on the terminal's signal, which this process has received already
    if (Date.now() - stoppedAt < SAME_SIGNAL_MS) return;
    child.kill("SIGTERM");
    stoppedAt = Date.now();
  };
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) process.on(signal, stop);
  const guard = guardAgainstKill(child.pid);
  if (process.env.npm_lifecycle_event === "start") onNpmGone(() => stoppedAt || stop());
  const startedAt = Date.now();
  const [code, signal] = await once(child, "exit");
  guard?.kill();
  if (signal && !stoppedAt) {
    const reason = Date.now() - startedAt < START_MS && explainFailedStart(program, signal);
    throw new MissingProgram(reason || `Electron was ended by ${signal}.`);
  }
  return code ?? 1;
};

/** Starts a process that ends the application if this one is killed. @param {number | undefined} pid  the application's */
const guardAgainstKill = (pid) => {
  if (process.platform === "win32") return undefined;
  // the pipe closes with this process
  return spawn("sh", ["-c", `read line; kill ${pid}`], { stdio: ["pipe", "ignore", "ignore"], detached: true });
};

/** The process that npm runs in. Most systems put a shell between npm and this script. */
const findNpm = () => {
  try {
    const parent = `/proc/${process.ppid}`;
    if (readFileSync(`${parent}/cmdline`, "utf8").includes("start.mjs"))
      return /^PPid:.*/m.exec(readFileSync(`${parent}/status`, "utf8"))?.[0];
  } catch {
    // not Linux, or the shell has just exited
  }
  return process.ppid;
};

/** npm does not always pass on the signal that ends it. @param {() => void} react */
const onNpmGone = (react) => {
  const npm = findNpm();
  const watch = setInterval(() => {
    if (findNpm() === npm) return;
    clearInterval(watch);
    react();
  }, 500);
  watch.unref();
};

try {
  installPackages();
  const given = process.argv.slice(2);
  const { usesRealDaemons, joinNetwork } = await import("./network.mjs");
  const [electron, built] = await Promise.all([ensureElectron({ isLocal: !usesRealDaemons(given) }), build()]);
  if (built.length > 0) console.log(`Built: ${built.join(", ")}`);
  const { switches, args } = await joinNetwork(given);
  // Hides Chromium's own errors, for example about a system without D-Bus, unless they end it. Without `--`, Electron
  // would read some of the application's arguments, and pass others to Node.
  process.exit(await runElectron(electron, ["--log-level=3", ...switches, folder, "--", ...args]));
} catch (error) {
  // an error that the user can fix is shown in one line; a bug with its stack trace
  console.error(error instanceof MissingProgram ? error.message : error);
  process.exit(1);
}
