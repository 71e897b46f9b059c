/** The simulated Lightning daemon, as the application starts it. */
import { printer, runProgram, stopWithPipe } from "../program.ts";
import { readOptions } from "../zerira/options.ts";
import { startDaemon } from "../zerira/services/daemon.ts";

const print = printer("LTND");
await runProgram(print, async () => {
  const options = readOptions(process.argv.slice(2));
  const { stop } = await startDaemon(options, print);
  stopWithPipe(options.pipeRx);
  return stop;
});
