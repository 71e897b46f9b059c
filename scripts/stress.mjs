/**
 * `npm run test:stress` runs the tests while random processes of the run are frozen for up to a few seconds each, which
 * reveals code that relies on timing. Words after `--` select test files by name; `STRESS_SEED` repeats the order of
 * the pauses, and `STRESS_ROUNDS` runs the tests several times.
 */
import "./environment.mjs";
import { spawn } from "node:child_process";
import { randomInt, randomUUID } from "node:crypto";
import { readdirSync, readFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { buildAll } from "./build.mjs";
import { prepareElectron } from "./electron.mjs";
import { installPackages } from "./packages.mjs";

const root = dirname(dirname(fileURLToPath(import.meta.url)));
const LONGEST_FREEZE_MS = 3000;
const LONGEST_PAUSE_MS = 200;
/** The most processes that are frozen at the same time: no more than a quarter, or the last tests would hardly get on. */
const FROZEN_AT_ONCE = 3;

const seed = Number(process.env.STRESS_SEED ?? randomInt(2 ** 31));
const rounds = Number(process.env.STRESS_ROUNDS ?? 1);
const run = randomUUID();

/** A seeded random generator for numbers from 0 to 1 (mulberry32). */
let state = seed;
const random = () => {
  state = (state + 0x6d2b79f5) | 0;
  let mixed = Math.imul(state ^ (state >>> 15), state | 1);
  mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
  return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
};

const readOr = (/** @type {string} */ file) => {
  try {
    return readFileSync(file, "utf8");
  } catch {
    return "";
  }
};

/** Finds the processes of this run, which have its id in their environment. @param {number | undefined} runner */
const processesOfRun = (runner) =>
  readdirSync("/proc")
    .filter((name) => /^\d+$/.test(name) && Number(name) !== runner)
    .filter((pid) => readOr(`/proc/${pid}/environ`).includes(`QUELMONT_STRESS=${run}`))
    .map(Number);

/** @param {number} pid @param {"SIGSTOP" | "SIGCONT"} signal */
const signal = (pid, signal) => {
  try {
    process.kill(pid, signal);
  } catch {
    // the process has exited
  }
};

const pause = (/** @type {number} */ ms) => new Promise((resolve) => setTimeout(resolve, ms));

const frozen = new Set();
// otherwise an interrupted run would leave frozen processes behind, with their ports
process.on("exit", () => {
  for (const pid of frozen) signal(pid, "SIGCONT");
});
for (const name of ["SIGINT", "SIGTERM"]) process.on(name, () => process.exit(1));

/** Freezes processes until the tests have ended. @param {import("node:child_process").ChildProcess} tests */
const disturb = async (tests) => {
  while (tests.exitCode === null && tests.signalCode === null) {
    await pause(random() * LONGEST_PAUSE_MS);
    // the main process of Vitest is never frozen: after a long pause it would treat its workers as crashed
    const all = processesOfRun(tests.pid);
    const pids = all.filter((pid) => !frozen.has(pid));
    // a terminal's program stops itself when the program in it is frozen
    for (const pid of pids) signal(pid, "SIGCONT");
    const pid = pids[Math.floor(random() * pids.length)];
    // most pauses are short, as on a busy machine
    const freezeMs = random() ** 3 * LONGEST_FREEZE_MS;
    if (!pid || frozen.size >= Math.min(FROZEN_AT_ONCE, Math.ceil(all.length / 4))) continue;
    frozen.add(pid);
    signal(pid, "SIGSTOP");
    setTimeout(() => {
      signal(pid, "SIGCONT");
      frozen.delete(pid);
    }, freezeMs);
  }
};

if (process.platform !== "linux") {
  console.error("Processes can only be found and frozen on Linux.");
  process.exit(1);
}
installPackages();
await prepareElectron();
await buildAll();
console.log(`STRESS_SEED=${seed}`);
for (let round = 1; round <= rounds; round++) {
  const tests = spawn(join(root, "node_modules/.bin/vitest"), ["run", ...process.argv.slice(2)], {
    cwd: root,
    stdio: "inherit",
    env: { ...process.env, QUELMONT_STRESS: run },
  });
  const ended = new Promise((resolve) => tests.on("close", resolve));
  await disturb(tests);
  if ((await ended) !== 0) {
    console.error(`Round ${round} of ${rounds} failed; STRESS_SEED=${seed}`);
    process.exit(1);
  }
}
