/** The hardware-wallet bridge, as far as starting and stopping it goes: there is no device. */
import { printer, runProgram } from "../program.ts";

const print = printer("TREZ");
await runProgram(print, () => {
  print("INF", "trezord is starting");
  return () => {};
});
