/**
 * A process that the main process started, from its spawn to its exit.
 *
 * The operating system gives a dead process's id to others, so no one keeps an id: signals and questions go through the
 * record here, which knows of the exit.
 */
import { ChildProcess, type SpawnOptions, spawn } from "node:child_process";
import { type Guard, guard } from "./guard.ts";
import { AddToLog, lastErrorLine, lastPanicLine, log } from "./logging.ts";

export type Exit = {
  code: number | null;
  /** Neither exit code 0 nor the end by a signal that answers a stop. */
  isFailure: boolean;
  /** The last error or panic that this process wrote, else its exit code. */
  reason: string;
};

export type Child = {
  readonly process: ChildProcess;
  readonly pid: number | undefined;
  /** Done when the process is gone and its output read; fails when it could not be started. */
  readonly exited: Promise<Exit>;
  readonly isAlive: boolean;
  readonly isStopping: boolean;
  /** Asks the process to stop, and ends it by force when its patience is over. Throws when it can't be asked. */
  stop: () => void;
  kill: () => void;
};

export type ChildOptions = SpawnOptions & {
  /** The program's short name in the log. */
  name: string;
  /** How long the process may take to stop. */
  timeoutMs: number;
  /** What tells the process to stop where there are no signals: on Windows. */
  closePipes: () => void;
  /** Gets every chunk that the process writes, and the main process's own stream of the same kind. */
  onOutput: (chunk: Buffer, ownStream: NodeJS.WriteStream) => void;
};

// A process of the program's own may hold its output open for ever.
const outputPatienceMs = 500;

/** How much of a failed program's output goes to the log, in characters. */
const LAST_WORDS = 1000;

const children = new Set<Child>();

export const isAnyChildAlive = (): boolean => children.size > 0;

// For ends of the main process that no handler of the application sees.
const stopAll = () => {
  for (const child of children) {
    try {
      child.stop();
    } catch {
      child.kill();
    }
  }
};

const awaitExit = (process: ChildProcess) =>
  new Promise<number | null>((resolve, reject) => {
    process.once("error", (error) => {
      if (process.pid === undefined) reject(error);
    });
    process.once("exit", (code) => {
      const timer = setTimeout(resolve, outputPatienceMs, code);
      process.once("close", () => {
        clearTimeout(timer);
        resolve(code);
      });
    });
  });

/** Most errors of a start come later, as an event; those that are thrown at once are made to do the same. */
const spawnOrFail = (...start: [string, readonly string[], SpawnOptions]): ChildProcess => {
  try {
    return spawn(...start);
  } catch (error) {
    const failed = new ChildProcess();
    setImmediate(() => failed.emit("error", error));
    return failed;
  }
};

export const startChild = (
  executable: string,
  args: readonly string[],
  { name, timeoutMs, closePipes, onOutput, ...options }: ChildOptions,
): Child => {
  const isWindows = process.platform === "win32";
  // Out of the terminal's reach: Ctrl+C there would ask the program to stop a second time, which many take as an order
  // to end at once, and so would a closed terminal.
  const started = spawnOrFail(executable, args, { ...options, detached: true });
  let isStopping = false;
  let force: NodeJS.Timeout | undefined;
  let watcher: Guard | undefined;

  const kill = () => started.kill("SIGKILL");

  const closePipesOfTheDead = () => {
    try {
      if (isWindows && !isStopping) closePipes();
    } catch {
      // there never was a pipe, which the start has logged
    }
  };

  // This process's own output: errors of an earlier one are not the reason of its end.
  let output: Buffer = Buffer.alloc(0);
  const take = (ownStream: NodeJS.WriteStream) => (chunk: Buffer) => {
    output = AddToLog(ownStream, output, chunk, false);
    onOutput(chunk, ownStream);
  };
  started.stdout?.on("data", take(process.stdout));
  started.stderr?.on("data", take(process.stderr));

  const describeExit = (code: number | null): Exit => {
    const isFailure = code !== 0 && !(isStopping && code === null);
    const told = lastErrorLine(output) || lastPanicLine(output);
    // the only trace of a program that fails in a way of its own
    if (isFailure && !told) log("error", `${name} ended with these words: ${output.toString().slice(-LAST_WORDS)}`);
    return { code, isFailure, reason: told || `${name} exited with code ${code}` };
  };

  const child: Child = {
    process: started,
    pid: started.pid,
    exited: awaitExit(started).then(describeExit),
    get isAlive() {
      return started.pid !== undefined && started.exitCode === null && started.signalCode === null;
    },
    get isStopping() {
      return isStopping;
    },
    stop: () => {
      if (isStopping || !child.isAlive) return;
      if (isWindows) {
        closePipes();
      } else {
        log("info", `Sending SIGINT to ${name} at pid:${started.pid}`);
        watcher?.noteStop();
        started.kill("SIGINT");
      }
      isStopping = true;
      force = setTimeout(() => {
        log("warn", `${name} is still running ${timeoutMs / 1000} s after it was asked to stop. Ending it.`);
        kill();
      }, timeoutMs).unref();
    },
    kill,
  };

  if (child.isAlive) {
    if (children.size === 0) process.once("exit", stopAll);
    children.add(child);
    if (!isWindows) watcher = guard(started, timeoutMs);
    started.once("exit", () => {
      clearTimeout(force);
      watcher?.end();
      closePipesOfTheDead();
      children.delete(child);
      if (children.size === 0) process.off("exit", stopAll);
    });
    // The main process may end while its programs still do.
    started.unref();
  }
  return child;
};
