/**
 * Tests programs that outlive the process which started them: however that process ends, the program must be able to
 * stop cleanly.
 */
import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { chmodSync, existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { build } from "vite";
import { afterAll, beforeAll, expect, it } from "vitest";
import { eventually } from "#test/eventually.ts";
import { isProcessAlive } from "./isProcessAlive.ts";

const directory = mkdtempSync(path.join(tmpdir(), "quelmont-guard-"));
const file = (name: string) => path.join(directory, name);
afterAll(() => rmSync(directory, { recursive: true, force: true }));

// Starts the program named on its command line, and asks it to stop at Ctrl+C, like the application.
const starter = `
import { startChild } from "./child.js";
const options = { name: "daemon", timeoutMs: 8_000, closePipes() {}, onOutput() {}, stdio: ["ignore", "pipe", "pipe"] };
const child = startChild(process.argv[2], [], options);
process.on("SIGINT", () => {
  child.stop();
  process.exit();
});
console.log(child.pid);
setInterval(() => {}, 1_000);`;

beforeAll(async () => {
  await build({
    logLevel: "silent",
    build: { ssr: path.join(import.meta.dirname, "child.ts"), outDir: directory, emptyOutDir: false },
  });
  writeFileSync(file("package.json"), '{ "type": "module" }');
  writeFileSync(file("starter.js"), starter);
});

const start = async (name: string, script: string) => {
  writeFileSync(file(name), `#!/bin/sh\n${script}\ntouch ${file(`${name}.up`)}\nwhile :; do sleep 0.1; done`);
  chmodSync(file(name), 0o755);
  // a process group of its own, like a command in a terminal
  const owner: ChildProcess = spawn(process.execPath, [file("starter.js"), file(name)], { detached: true });
  const [line] = await once(owner.stdout!, "data");
  await eventually(() => expect(existsSync(file(`${name}.up`))).toBe(true));
  return { owner, pid: Number(line) };
};

it.each([
  { end: "is killed", signal: "SIGKILL" },
  { end: "gets Ctrl+C in its terminal", signal: "SIGINT" },
  { end: "loses its terminal", signal: "SIGHUP" },
] as const)("a program finishes its work when the application $end", async ({ signal }) => {
  const stops = file(`${signal}.stops`);
  const { owner, pid } = await start(
    signal,
    `trap 'echo stopping; echo asked >> ${stops}; sleep 0.5; echo done >> ${stops}; exit' INT`,
  );
  process.kill(-owner.pid!, signal);
  await eventually(() => expect(isProcessAlive(pid)).toBe(false));
  expect(readFileSync(stops, "utf8")).toBe("asked\ndone\n");
});

it("kills a program that does not stop within the timeout, also when the application has exited", async () => {
  const { owner, pid } = await start("deaf", "trap '' INT");
  process.kill(owner.pid!, "SIGINT");
  await once(owner, "exit");
  expect(isProcessAlive(pid)).toBe(true);
  await eventually(() => expect(isProcessAlive(pid)).toBe(false));
});
