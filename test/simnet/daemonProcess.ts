/** Runs a simulated wallet daemon in a process of its own, as the application does, and connects to it. */
import { type ChildProcess, spawn } from "node:child_process";
import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { createMessageReader } from "#app/main_dev/daemonIpc.ts";
import { connectTo, type TestClient } from "./testClient.ts";

type Place = {
  /** The daemon's built program. */
  program: string;
  /** The wallet's directory. */
  appdata: string;
  /** The local network's directory. */
  network: string;
};

export type DaemonProcess = { child: ChildProcess; connect: () => Promise<TestClient> };

/**
 * Extra `options` come last on the command line, after the fixed ones. The wallet's directory is
 * created if needed, and its configuration file is overwritten at each start.
 */
export const startDaemonProcess = ({ program, appdata, network }: Place, ...options: string[]): DaemonProcess => {
  mkdirSync(appdata, { recursive: true });
  const configuration = join(appdata, "vavidurid.conf");
  writeFileSync(configuration, `[Application Options]\ngrpclisten=127.0.0.1:0\nappdata=${appdata}\ntestnet=1\n`);
  const args = [`--configfile=${configuration}`, "--gaplimit=20", "--issueclientcert", "--rpclistenerevents"];
  // `--pipetx=4` names the file descriptor on which the daemon sends its messages; it must match
  // the position of the last "pipe" in `stdio`, counted from 0.
  const child = spawn(process.execPath, [program, ...args, "--pipetx=4", ...options], {
    stdio: ["ignore", "pipe", "pipe", "ignore", "pipe"],
    env: { ...process.env, QUELMONT_SIMNET: network },
  });
  return {
    child,
    // Resolves when the daemon reports its listener's address. The client gets the certificate
    // received up to then, so that message has to come first; otherwise `identity` is still empty.
    connect: () =>
      new Promise((resolve, reject) => {
        let identity = "";
        const read = createMessageReader((name, payload) => {
          if (name === "issuedclientcertificate") identity = `${payload}`;
          if (name === "grpclistener") resolve(connectTo(appdata, `${payload}`, identity));
        });
        child.stdio[4]?.on("data", read);
        // An exit after the connection was made changes nothing, because a settled promise ignores
        // later calls.
        child.on("exit", () => reject(new Error("The daemon ended at its start")));
      }),
  };
};
