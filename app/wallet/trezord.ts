/*
 * Binds each trezord call to its command through the main process's `invocable`; no logic is added
 * here.
 */
import type { MainProcess } from "./mainProcess.ts";
import type { TrezordBridge } from "./surface/trezord.ts";

export const trezordCalls = ({ invocable }: MainProcess): TrezordBridge => ({
  needsUdevRules: invocable("needs-udev-rules"),
  start: invocable("start-trezord"),
  stop: invocable("stop-trezord"),
  request: invocable("ask-trezord"),
});
