/** The vendor's program `trezord-go`, which gives the page access to a Trezor device over local HTTP. */
import { existsSync } from "node:fs";
import { serviceEndpoints } from "#app/constants/endpoints.ts";
import { isInUse } from "./localPort.ts";
import { AddToTrezordLog, log } from "./logging.ts";
import { findExecutable, getProgramOptions } from "./programOptions.ts";
import { createStopPipe } from "./programPipes.ts";
import { supervise, type Work } from "./supervise.ts";

const timeoutMs = 20_000;

export const trezord = supervise<string>("trezord");

export const GetTrezordPID = (): number | undefined => trezord.getPid();

const udevRules = process.env.QUELMONT_TREZOR_UDEV_RULES || "/etc/udev/rules.d/51-trezor.rules";

/** The vendor's udev rule, without which Linux gives no user access to the device. */
export const needsUdevRules = (): boolean => process.platform === "linux" && !existsSync(udevRules);

const runTrezord: Work<string> = async ({ spawn, succeed }) => {
  const { isDebug } = getProgramOptions();
  const executable = findExecutable("trezord-go", "trezord-go", " at");
  const address = new URL(serviceEndpoints(process.env).TREZOR_BRIDGE_URL);
  // it would be taken for the vendor's, and could invent a device, and the addresses of its wallet
  if (await isInUse(address)) throw new Error(`Another program uses the port of trezord-go, ${address.port}`);
  const stopPipe = createStopPipe("trezord-go");
  log("info", `Starting ${executable}`);

  let hasSpoken = false;
  const child = spawn(executable, stopPipe.args, {
    name: "trezord",
    timeoutMs,
    closePipes: stopPipe.close,
    stdio: ["ignore", "pipe", "pipe"],
    onOutput: (chunk, ownStream) => {
      AddToTrezordLog(ownStream, chunk, isDebug);
      if (!hasSpoken) succeed(chunk.toString());
      hasSpoken = true;
    },
  });
  if (child.isAlive) log("info", `trezord-go started with pid:${child.pid}`);
  const { code } = await child.exited;
  log("info", `trezord-go exited with code ${code}`);
};

/** Resolves with the first text that the program writes. */
export const launchTrezord = (): Promise<string> => trezord.start("", runTrezord);
