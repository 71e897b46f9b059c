/**
 * `npm test`: sets up what is missing, then runs the checks and all tests in parallel. Its last line shows how many
 * tests passed and failed; it fails when a test or a check does.
 */
import "./environment.mjs";
import { spawn } from "node:child_process";
import { readFile, rm } from "node:fs/promises";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { buildAll } from "./build.mjs";
import { ensureCompiler } from "./compiler.mjs";
import { prepareElectron } from "./electron.mjs";
import { installPackages } from "./packages.mjs";

const root = dirname(dirname(fileURLToPath(import.meta.url)));
const report = join(root, "build/tests.json");

/** Runs one of the project's programs; returns whether it succeeded, and prints its output if not. */
const check = async (/** @type {string} */ name, /** @type {string} */ program, /** @type {string[]} */ ...args) => {
  const child = spawn(join(root, "node_modules/.bin", program), args, { cwd: root, stdio: ["ignore", "pipe", "pipe"] });
  let output = "";
  for (const stream of [child.stdout, child.stderr]) stream.on("data", (data) => (output += data));
  const code = await new Promise((resolve) => child.on("close", resolve));
  console.log(code === 0 ? `${name}: passed` : `${output}\n${name}: FAILED`);
  return code === 0;
};

/** Words on the command line select test files by name. */
const runTests = () =>
  new Promise((resolve) => {
    const reporters = ["--reporter=default", "--reporter=json", `--outputFile.json=${report}`];
    const child = spawn(join(root, "node_modules/.bin/vitest"), ["run", ...process.argv.slice(2), ...reporters], {
      cwd: root,
      stdio: "inherit",
    });
    child.on("close", (code) => resolve(code === 0));
  });

/** A file that could not be loaded counts as one failed test. */
const countTests = async () => {
  const { numPassedTests: passed, numFailedTests, testResults } = JSON.parse(await readFile(report, "utf8"));
  const unread = testResults.filter(
    (/** @type {{ status: string, assertionResults: unknown[] }} */ file) =>
      file.status === "failed" && file.assertionResults.length === 0,
  );
  return { passed, failed: numFailedTests + unread.length };
};

installPackages();
await prepareElectron();
ensureCompiler();
await buildAll();
await rm(report, { force: true });
const outcomes = await Promise.all([
  check("Format and lint", "biome", "check", "--error-on-warnings"),
  check("Types", "tsc", "-p", "."),
  runTests(),
]);
const { passed, failed } = await countTests().catch(() => ({ passed: 0, failed: 1 }));
if (outcomes.includes(false) || failed > 0) process.exitCode = 1;
console.log(`${passed} passed, ${failed} failed`);
