/*
 * Types the trezord calls by the names of their commands.
 */
import type { Invoked } from "./common.ts";

export type TrezordBridge = {
  needsUdevRules: Invoked<"needs-udev-rules">;
  start: Invoked<"start-trezord">;
  stop: Invoked<"stop-trezord">;
  request: Invoked<"ask-trezord">;
};
