/** Common functions of the network's programs: logging, and when they exit. */

import { createReadStream } from "node:fs";
import { guardTerminal } from "#app/main_dev/terminal.ts";

export type Print = (level: "INF" | "WRN" | "ERR", text: string) => void;

/** On Windows, where there are no signals, the parent process closes this pipe to stop the program. */
export const stopWithPipe = (descriptor: number | undefined): void => {
  if (descriptor === undefined) return;
  createReadStream("", { fd: descriptor })
    .resume()
    .once("close", () => process.emit("SIGINT"));
};

/** Each program's log lines contain its subsystem in four letters, like those of the real daemons. */
export const printer =
  (subsystem: string): Print =>
  (level, text) => {
    const time = new Date().toISOString().replace("T", " ").slice(0, -1);
    console.log(`${time} [${level}] ${subsystem}: ${text}`);
  };

const LOOK_FOR_PARENT_MS = 2000;

/** Exits with the parent process: a killed one can't ask the program to stop. */
export const exitWithParent = (): void => {
  const parent = process.ppid;
  setInterval(() => process.ppid === parent || process.exit(), LOOK_FOR_PARENT_MS);
};

/**
 * Runs a program until it is asked to stop, or until its parent process has exited. `start` returns a function that
 * stops the program.
 */
export const runProgram = async (
  print: Print,
  start: () => Promise<() => Promise<void> | void> | (() => void),
): Promise<void> => {
  exitWithParent();
  // every user of this machine can send texts to the network, which some of its programs print in a terminal
  guardTerminal();
  // the tickets' keys to vote
  process.umask(0o077);
  process.stdout.on("error", () => process.exit());
  try {
    const started = Promise.resolve(start());
    const stop = async (): Promise<void> => {
      print("INF", "Shutting down");
      await (await started)();
      process.exit(0);
    };
    for (const signal of ["SIGINT", "SIGTERM"]) process.once(signal, stop);
    await started;
  } catch (error) {
    print("ERR", (error as Error).message);
    process.exit(1);
  }
};
