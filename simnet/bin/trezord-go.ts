/** The simulated hardware-wallet bridge with a simulated device, as the application starts it. */
import { printer, runProgram } from "../program.ts";
import { startBridge } from "../trezord/bridge.ts";

const print = printer("TREZ");
await runProgram(print, async () => {
  const { address, stop } = await startBridge();
  print("INF", `trezord is starting; the simulated Trezor is at ${address}/device`);
  return stop;
});
