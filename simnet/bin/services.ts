/** The public services of the local network. Its first line says that they answer. */
import { printer, runProgram } from "../program.ts";
import { startServices } from "../services/services.ts";

const print = printer("SERV");
await runProgram(print, async () => {
  const { stop } = await startServices();
  print("INF", "Services ready");
  return stop;
});
