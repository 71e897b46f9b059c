/**
 * Stops a program if the main process exits before it: killed, crashed, or terminated while the program still writes
 * its database. Otherwise the program would keep running, and the next start would find the wallet in use. On Windows,
 * where there are no signals, the program notices that its pipe has closed.
 */
import { type ChildProcess, spawn } from "node:child_process";

export type Guard = {
  /** Records that the program was asked to stop, so that it is not asked again. */
  noteStop: () => void;
  /** Ends the watcher, because the program has exited. */
  end: () => void;
};

// The watcher's input ends with this process; a line in it means that the program was already asked to stop.
const WATCH = `
while read -r _; do asked=1; done
[ "$asked" ] || kill -INT "$1"
while kill -0 "$1"; do
  [ "$2" -gt 0 ] || exec kill -KILL "$1"
  set -- "$1" $(($2 - 1))
  sleep 1
done`;

export const guard = ({ pid, stdout, stderr }: ChildProcess, timeoutMs: number): Guard => {
  // The watcher keeps the program's output open: otherwise the system would kill the program when it writes while
  // stopping.
  const watcher = spawn("/bin/sh", ["-c", WATCH, "sh", String(pid), String(Math.ceil(timeoutMs / 1000))], {
    stdio: ["pipe", "ignore", "ignore", stdout, stderr],
    // so that Ctrl+C in the terminal does not reach it
    detached: true,
  });
  // passing a stream to another process pauses it
  stdout?.resume();
  stderr?.resume();
  // if the watcher can't be started, the program still runs
  watcher.on("error", () => {});
  watcher.stdin?.on("error", () => {});
  watcher.unref();
  return {
    noteStop: () => void watcher.stdin?.write("\n"),
    end: () => void watcher.kill("SIGKILL"),
  };
};
