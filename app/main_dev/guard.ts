/**
 * Looks after a program when this process is gone before it: killed, crashed, or told to end while the program still
 * writes its database out. Nobody else would then ask the program to stop, and the next start would find the wallet in
 * use. Where there are no signals, on Windows, the program sees its pipe close.
 */
import { type ChildProcess, spawn } from "node:child_process";

export type Guard = {
  /** The program was asked to stop: once is enough. */
  noteStop: () => void;
  /** The program is gone. */
  end: () => void;
};

// Its input ends with this process; a line in it says that the program was asked to stop already.
const WATCH = `
while read -r _; do asked=1; done
[ "$asked" ] || kill -INT "$1"
while kill -0 "$1"; do
  [ "$2" -gt 0 ] || exec kill -KILL "$1"
  set -- "$1" $(($2 - 1))
  sleep 1
done`;

export const guard = ({ pid, stdout, stderr }: ChildProcess, timeoutMs: number): Guard => {
  // It holds the program's output open: who writes to a closed one is ended by the system, in the middle of its stop.
  const watcher = spawn("/bin/sh", ["-c", WATCH, "sh", String(pid), String(Math.ceil(timeoutMs / 1000))], {
    stdio: ["pipe", "ignore", "ignore", stdout, stderr],
    // out of reach of the terminal's Ctrl+C
    detached: true,
  });
  // sharing a stream pauses it
  stdout?.resume();
  stderr?.resume();
  // without a watcher the program runs all the same
  watcher.on("error", () => {});
  watcher.stdin?.on("error", () => {});
  watcher.unref();
  return {
    noteStop: () => void watcher.stdin?.write("\n"),
    end: () => void watcher.kill("SIGKILL"),
  };
};
