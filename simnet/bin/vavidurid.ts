/** The simulated wallet daemon, as the application starts it. */
import { printer, runProgram, stopWithPipe } from "../program.ts";
import { readOptions } from "../vavidurid/options.ts";
import { startDaemon } from "../vavidurid/services/daemon.ts";

const print = printer("TAVW");
await runProgram(print, async () => {
  const options = readOptions(process.argv.slice(2));
  const { address, stop } = await startDaemon(options);
  // The address is known only once the daemon has started, so this line cannot appear earlier; the
  // pipe is handed over after it.
  print("INF", `gRPC server listening on ${address}`);
  stopWithPipe(options.pipeRx);
  return stop;
});
