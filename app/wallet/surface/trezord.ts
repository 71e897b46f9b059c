import type { ExternalAnswer } from "#app/constants/channels.ts";
import type { Invoked } from "./common.ts";

export type TrezordBridge = {
  needsUdevRules: Invoked<"needs-udev-rules">;
  start: Invoked<"start-trezord">;
  stop: Invoked<"stop-trezord">;
  /** Sends a request to the running bridge program, for a path without the leading slash. Resolves with any status. */
  request: (path: string, body?: string) => Promise<ExternalAnswer>;
};
