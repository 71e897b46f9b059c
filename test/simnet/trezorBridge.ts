/** The bridge program in a test's own process, with a device of its own. */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { vi } from "vitest";
import { serviceEndpoints } from "#app/constants/endpoints.ts";
import { startBridge } from "#simnet/trezord/bridge.ts";
import { handleDevice } from "#simnet/trezord/control.ts";
import { freePort } from "#test/harness/ports.ts";

export const runTrezorBridge = async () => {
  const address = `http://127.0.0.1:${await freePort()}`;
  // Has to be set before `serviceEndpoints` reads the environment below.
  vi.stubEnv("QUELMONT_TREZOR_BRIDGE_URL", address);
  const directory = mkdtempSync(join(tmpdir(), "quelmont-trezor-"));
  // Reassigned by `start`, so `stop` and `remove` act on the latest bridge. A restarted bridge
  // gets the same directory as before.
  let bridge = await startBridge(directory);
  const { TREZOR_BRIDGE_ORIGIN: Origin } = serviceEndpoints(process.env);
  return {
    device: handleDevice(address),
    /** As the application's own request, which passes through its filter. */
    ask: async (path: string, body?: string) => {
      // Returns the status and text even of a refused request, since `fetch` rejects only when no
      // answer comes.
      const answer = await fetch(`${address}/${path}`, { method: "POST", headers: { Origin }, body });
      return { status: answer.status, body: await answer.text() };
    },
    stop: () => bridge.stop(),
    start: async () => {
      bridge = await startBridge(directory);
    },
    // Stops the bridge before its directory disappears. Restores every environment variable
    // stubbed through `vi`, including those that the test stubbed itself.
    remove: () => {
      bridge.stop();
      rmSync(directory, { recursive: true });
      vi.unstubAllEnvs();
    },
  };
};
