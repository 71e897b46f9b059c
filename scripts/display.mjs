/** Starts an X server where there is no display, for example on a server or in a container. */
import { spawn } from "node:child_process";
import { randomBytes } from "node:crypto";
import { lstatSync, mkdtempSync, writeFileSync } from "node:fs";
import { connect } from "node:net";
import { homedir } from "node:os";
import { join } from "node:path";
import { findProgram, MissingProgram, tryToInstall } from "./programs.mjs";

const AUTHENTICATION = "MIT-MAGIC-COOKIE-1";

/** Created by the first X server since the start of the machine, whoever runs it. */
const SOCKETS = "/tmp/.X11-unix";

/** The folder's owner could put a socket of his own in place of ours, and would receive the key. */
const refuseForeignSockets = () => {
  const { uid } = lstatSync(SOCKETS);
  if (uid === 0 || uid === process.getuid?.()) return;
  throw new MissingProgram(
    `${SOCKETS} belongs to another user, who could see the wallet. Remove it first: sudo rm -r ${SOCKETS}`,
  );
};

/**
 * Writes the key, without which other users of the machine could see the wallet and type into it.
 * @param {string} file
 * @param {Buffer} key
 */
const writeKey = (file, key) => {
  const anyDisplay = [255, 255, 0, 0, 0, 0];
  const parts = [[...anyDisplay, 0, AUTHENTICATION.length], AUTHENTICATION, [0, key.length], key];
  writeFileSync(file, Buffer.concat(parts.map((part) => Buffer.from(part))), { mode: 0o600 });
};

/**
 * Starts a server, which ends with its last client. If this process ends before there is one, the server ends, too.
 * @param {string} folder  removed when the server has ended
 * @param {string} keyFile
 */
const startServer = async (folder, keyFile) => {
  const options = [
    // a number that no other start uses: a server that ends would remove the socket of the next one with the same number
    `:${100 + (process.pid % 30_000)}`,
    ...["-displayfd", "3", "-screen", "0", "1400x900x24", "-nolisten", "tcp", "-auth", keyFile, "-terminate"],
    // the abstract socket, which clients try first: on systems where it is off by default, another user could open it
    ...["-listen", "local"],
  ];
  // if the second pipe closes without a line, there is no client
  const script = 'Xvfb "$@" & server=$!; { read -r line <&4 || kill $server; } & wait $server; rm -r "$0"';
  // a session of its own, so that Ctrl+C doesn't take the display from a wallet that is closing
  const server = spawn("sh", ["-c", script, folder, ...options], {
    stdio: ["ignore", "ignore", "ignore", "pipe", "pipe"],
    detached: true,
  });
  const [output, input] = /** @type {import("node:net").Socket[]} */ (server.stdio.slice(3));
  /** @type {string} */
  const number = await new Promise((resolve, reject) => {
    output?.once("data", (data) => resolve(String(data).trim()));
    server.once("exit", () => reject(new MissingProgram("There is no display, and Xvfb doesn't start.")));
  });
  server.unref();
  output?.unref();
  // when a server ends early, its last client reports that better
  for (const pipe of [output, input]) pipe?.on("error", () => {});
  return { number, reportClient: () => input?.end("connected\n").unref() };
};

/**
 * Connects to the server, which keeps it until the application connects.
 * @param {string} socket
 * @param {Buffer} key
 */
const connectClient = async (socket, key) => {
  const client = connect(socket);
  const greeting = [
    [0x6c, 0, 11, 0, 0, 0, AUTHENTICATION.length, 0, key.length, 0, 0, 0],
    `${AUTHENTICATION}\0\0`,
    key,
  ];
  client.write(Buffer.concat(greeting.map((part) => Buffer.from(part))));
  await new Promise((resolve, reject) => client.once("data", resolve).once("error", reject));
  client.resume().unref();
};

/**
 * Returns the variables that name a display. If there is none, starts one, which ends once this process and all programs
 * that use it have ended.
 * @returns {Promise<Record<string, string>>}
 */
export const openDisplay = async () => {
  const { DISPLAY, WAYLAND_DISPLAY } = process.env;
  if (process.platform !== "linux" || DISPLAY || WAYLAND_DISPLAY) return {};
  if (!findProgram("Xvfb")) tryToInstall("xvfb");
  if (!findProgram("Xvfb"))
    throw new MissingProgram("There is no display, and no Xvfb (Debian: apt-get install xvfb).");

  const folder = mkdtempSync(join(homedir(), ".quelmont-display-"));
  const keyFile = join(folder, "key");
  const key = randomBytes(16);
  writeKey(keyFile, key);
  const { number, reportClient } = await startServer(folder, keyFile);
  refuseForeignSockets();
  const socket = `${SOCKETS}/X${number}`;
  await connectClient(socket, key);
  // the server ends with its first client, who may be another user without the key, and can then answer in its place
  if (lstatSync(socket).uid !== process.getuid?.())
    throw new MissingProgram("Another user has taken the place of the display. Try again.");
  reportClient();
  return { DISPLAY: `:${number}`, XAUTHORITY: keyFile };
};
