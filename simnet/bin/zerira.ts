/** The Lightning daemon, as far as starting and stopping it goes. */
import { printer, runProgram } from "../program.ts";

const print = printer("LTND");
await runProgram(print, () => {
  print("INF", "Waiting for the wallet to be unlocked");
  return () => {};
});
