/**
 * Tells the application that the system is about to shut down. On Linux the login manager announces it on the system's
 * message bus; an inhibitor lock delays the shutdown for the few seconds that the login manager allows.
 */
import { spawn } from "node:child_process";
import { EventEmitter } from "node:events";
import { createInterface } from "node:readline";
import type { PowerMonitor } from "electron";
import { preventable } from "./state.ts";

// The watching process exits when its input closes, so none is left behind however this process exits.
const WATCH = `systemd-inhibit --what=shutdown --mode=delay --who=Quelmont --why="Closing the wallet" \
  gdbus monitor --system --dest org.freedesktop.login1 --object-path /org/freedesktop/login1 2>/dev/null &
  read -r _; kill 0`;

const events = new EventEmitter();

const watchLogin = (): void => {
  const watcher = spawn("/bin/sh", ["-c", WATCH], { detached: true, stdio: ["pipe", "pipe", "ignore"] });
  // a system without a login manager sends no announcement
  watcher.on("error", () => {});
  watcher.unref();
  createInterface({ input: watcher.stdout }).on("line", (line) => {
    if (!/PrepareForShutdown \(true/.test(line)) return;
    const event = preventable();
    events.emit("shutdown", event);
    if (!event.defaultPrevented) watcher.stdin.end();
  });
};

if (process.platform === "linux") {
  events.on("newListener", (name) => {
    if (name === "shutdown" && events.listenerCount("shutdown") === 0) watchLogin();
  });
}

export const powerMonitor: Pick<PowerMonitor, "emit"> & EventEmitter = events;
