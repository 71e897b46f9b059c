/** Starts and stops the hardware-wallet bridge, and asks it. */
import { request } from "node:http";
import { Readable } from "node:stream";
import type { ExternalAnswer } from "#app/constants/channels.ts";
import { serviceEndpoints } from "#app/constants/endpoints.ts";
import { EXTERNALREQUEST_TREZOR_BRIDGE } from "#app/constants/quelmont.ts";
import { isExternalRequestAllowed } from "./externalRequests.ts";
import { closeTrezord, GetTrezordPID, launchTrezord, needsUdevRules } from "./launch.ts";
import { connectToOwnProgram } from "./localPort.ts";
import { log, logAndThrow } from "./logging.ts";
import { type Fetch, fetchExternal } from "./serviceRequests.ts";

export const needUdevRules = (): { needs: boolean } => ({ needs: needsUdevRules() });

export const startTrezord = async (): Promise<{ wasRunning: true } | string> => {
  const pid = GetTrezordPID();
  if (pid) {
    log("info", `Skipping restart of trezord-go as it is already running ${pid}`);
    return { wasRunning: true };
  }
  return launchTrezord().catch(logAndThrow("error launching trezord-go"));
};

export const stopTrezord = (): boolean => closeTrezord();

/**
 * Sends a request once, over a connection of its own, and waits for the answer without a limit: the owner of the device may
 * be writing down its seed.
 */
const fetchOnce: Fetch = async (url, { method, headers, body }) => {
  const connection = await connectToOwnProgram(Number(new URL(url).port));
  return new Promise((resolve, reject) => {
    request(url, { createConnection: () => connection, method, headers })
      .on("error", reject)
      .on("response", (answer) =>
        resolve({ status: answer.statusCode ?? 0, body: Readable.toWeb(answer) as ReadableStream }),
      )
      .end(body);
  });
};

/**
 * Sends a request to the running program. When that exits, another user's program can take its port, and invent a device.
 * Chromium would send it what was not answered yet, and later requests over the connection that it keeps.
 */
export const askTrezord = async (path: string, body?: string): Promise<ExternalAnswer> => {
  const pid = GetTrezordPID();
  if (!pid || !isExternalRequestAllowed(EXTERNALREQUEST_TREZOR_BRIDGE)) throw new Error("trezord-go is not running");
  const { TREZOR_BRIDGE_URL, TREZOR_BRIDGE_ORIGIN } = serviceEndpoints(process.env);
  const answer = await fetchExternal(
    { fetch: fetchOnce },
    // the program accepts only requests from its vendor's page
    { url: `${TREZOR_BRIDGE_URL}/${path}`, method: "POST", headers: { Origin: TREZOR_BRIDGE_ORIGIN }, body },
  );
  if (GetTrezordPID() !== pid) throw new Error("trezord-go has exited");
  return answer;
};
