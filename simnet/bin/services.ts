/** Starts the simulated public services of the local network. The first line of output means that they are ready. */
import { printer, runProgram } from "../program.ts";
import { startServices } from "../services/services.ts";

const print = printer("SERV");
await runProgram(print, async () => {
  const { stop } = await startServices();
  print("INF", "Services ready");
  return stop;
});
