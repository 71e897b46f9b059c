/** The public services of the local network. Its first line tells, as JSON, what the application must know of them. */
import { printer, runProgram } from "../program.ts";
import { startServices } from "../services/services.ts";

await runProgram(printer("SERV"), async () => {
  const { stop, ...known } = await startServices();
  console.log(JSON.stringify(known));
  return stop;
});
