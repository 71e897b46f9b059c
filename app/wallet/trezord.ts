import { serviceEndpoints } from "#app/constants/endpoints.ts";
import type { MainProcess } from "./mainProcess.ts";
import type { TrezordBridge } from "./surface/trezord.ts";

const { TREZOR_BRIDGE_URL } = serviceEndpoints(process.env);

export const trezordCalls = ({ invoke, invocable }: MainProcess): TrezordBridge => ({
  needsUdevRules: invocable("needs-udev-rules"),
  start: invocable("start-trezord"),
  stop: invocable("stop-trezord"),
  // the page's content security policy forbids unencrypted requests, so the bridge sends them
  request: (path, body) => invoke("fetch-external", { url: `${TREZOR_BRIDGE_URL}/${path}`, method: "POST", body }),
});
