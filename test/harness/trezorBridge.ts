/** Runs the simulated Trezor bridge program in the test's process, with its own device. */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { vi } from "vitest";
import type { ExternalAnswer } from "#app/constants/channels.ts";
import { serviceEndpoints } from "#app/constants/endpoints.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import { ReplySchema } from "#proto/gen/trezor_pb.ts";
import { readFrame, writeFrame } from "#proto/trezorFrames.ts";
import { type Draft, serialize } from "#simnet/chain/build.ts";
import { startBridge } from "#simnet/trezord/bridge.ts";
import { handleDevice } from "#simnet/trezord/control.ts";
import { freePort } from "#test/harness/ports.ts";

// stored now, because a test may replace the global one
const { fetch } = globalThis;

export const runTrezorBridge = async () => {
  const address = `http://127.0.0.1:${await freePort()}`;
  vi.stubEnv("QUELMONT_TREZOR_BRIDGE_URL", address);
  const directory = mkdtempSync(join(tmpdir(), "quelmont-trezor-"));
  let running: Awaited<ReturnType<typeof startBridge>> | undefined;
  const start = async () => {
    if (running) return { wasRunning: true };
    running = await startBridge(directory);
    return "trezord is starting";
  };
  const stop = () => {
    running?.stop();
    running = undefined;
    return true;
  };
  await start();
  /** Sends a request that has passed the application's filter. */
  const ask = async (path: string, body?: string) => {
    const { TREZOR_BRIDGE_ORIGIN: Origin } = serviceEndpoints(process.env);
    const answer = await fetch(`${address}/${path}`, {
      method: "POST",
      headers: { Origin, Connection: "close" },
      body,
    });
    return { status: answer.status, body: await answer.text() };
  };
  /** Changes the lock time of the signed transaction in an answer. */
  const alterSigned = ({ status, body }: ExternalAnswer): ExternalAnswer => {
    const { kind } = readFrame(ReplySchema, body);
    if (kind.case !== "signedTransaction") return { status, body };
    const value = serialize({ ...(decodeRawTransaction(kind.value) as Draft), lockTime: 7 });
    return { status, body: writeFrame(ReplySchema, { kind: { ...kind, value } }) };
  };
  return {
    /** Changes the transaction that the device is asked to sign. */
    signWrongly: (main: { answers: Record<string, unknown> }) => {
      main.answers["ask-trezord"] = async (path: string, body?: string) => {
        const answer = await ask(path, body);
        return path.startsWith("call/") ? alterSigned(answer) : answer;
      };
    },
    /** Returns the path of a new file. */
    writeFile: (content: string | Uint8Array): string => {
      const file = join(directory, "firmware.bin");
      writeFileSync(file, content);
      return file;
    },
    device: handleDevice(address, { fetch }),
    ask,
    start,
    stop,
    /** The main process's answers on the channels for the bridge program. */
    answers: {
      "start-trezord": start,
      "stop-trezord": stop,
      "needs-udev-rules": { needs: false },
      "allow-external-request": true,
      "ask-trezord": ask,
    },
    remove: () => {
      stop();
      rmSync(directory, { recursive: true });
      vi.unstubAllEnvs();
    },
  };
};
