/**
 * A process that the main process started, from spawn to exit.
 *
 * The operating system reuses the ids of exited processes, so no other module stores an id: signals and status checks
 * go through this record, which knows whether the process has exited.
 */
import { ChildProcess, type SpawnOptions, spawn } from "node:child_process";
import { MAINNET, type Network, TESTNET } from "#app/constants/quelmont.ts";
import { type Guard, guard } from "./guard.ts";
import { AddToLog, lastErrorLine, lastPanicLine, log } from "./logging.ts";

export type Exit = {
  code: number | null;
  /** True unless the exit code is 0, or a signal ended the process after it was told to stop. */
  isFailure: boolean;
  /** The last error or panic that this process wrote, or else its exit code. */
  reason: string;
};

export type Child = {
  readonly process: ChildProcess;
  readonly pid: number | undefined;
  readonly coins: Network | undefined;
  /** Resolves when the process has exited and its output was read; rejects when it could not be started. */
  readonly exited: Promise<Exit>;
  readonly isAlive: boolean;
  readonly isStopping: boolean;
  /** Asks the process to stop, and kills it after the timeout. Throws when it can't be asked. */
  stop: () => void;
  kill: () => void;
};

export type ChildOptions = SpawnOptions & {
  /** The program's short name in the log. */
  name: string;
  /** The network whose coins the program can spend. */
  coins?: Network;
  /** The timeout for stopping, before the process is killed. */
  timeoutMs: number;
  /** Tells the process to stop on Windows, where there are no signals. */
  closePipes: () => void;
  /** Called with every chunk of the process's output, and the main process's own stream of the same kind. */
  onOutput: (chunk: Buffer, ownStream: NodeJS.WriteStream) => void;
};

// How long to wait for the end of the output after the exit: a child of the program may hold it open for ever.
const OUTPUT_TIMEOUT_MS = 500;

/** How many characters of a failed program's output are written to the log. */
const MAX_LOGGED_CHARACTERS = 1000;

const children = new Set<Child>();

export const isAnyChildAlive = (): boolean => children.size > 0;

/**
 * The network whose coins can be spent now: the main network if programs of both run, for example while the last wallet's
 * is still stopping.
 */
export const getSpendableCoins = (): Network | undefined => {
  const networks = Array.from(children, ({ coins }) => coins);
  return ([MAINNET, TESTNET] as const).find((network) => networks.includes(network));
};

// Stops all children when the main process ends without its usual shutdown.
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
      const timer = setTimeout(resolve, OUTPUT_TIMEOUT_MS, code);
      process.once("close", () => {
        clearTimeout(timer);
        resolve(code);
      });
    });
  });

/** Most start errors arrive later, as an event; this turns those that `spawn` throws into the same event. */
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
  { name, coins, timeoutMs, closePipes, onOutput, ...options }: ChildOptions,
): Child => {
  const isWindows = process.platform === "win32";
  // Detached from the terminal: its Ctrl+C, or closing it, would send the program a second signal, which many programs
  // take as an order to exit immediately.
  const started = spawnOrFail(executable, args, { ...options, detached: true });
  let isStopping = false;
  let force: NodeJS.Timeout | undefined;
  let watcher: Guard | undefined;

  const kill = () => started.kill("SIGKILL");

  const closePipesAfterExit = () => {
    try {
      if (isWindows && !isStopping) closePipes();
    } catch {
      // thrown when the pipe could not be created, which was logged at the start
    }
  };

  // Only this process's own output: errors of an earlier one must not count as the reason of its exit.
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
    // logged because no error or panic line explains the failure
    if (isFailure && !told) {
      log("error", `${name} failed. The end of its output: ${output.toString().slice(-MAX_LOGGED_CHARACTERS)}`);
    }
    return { code, isFailure, reason: told || `${name} exited with code ${code}` };
  };

  const child: Child = {
    process: started,
    pid: started.pid,
    coins,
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
      closePipesAfterExit();
      children.delete(child);
      if (children.size === 0) process.off("exit", stopAll);
    });
    // The main process may exit while its programs still run.
    started.unref();
  }
  return child;
};
