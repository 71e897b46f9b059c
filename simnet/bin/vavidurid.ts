/** The wallet daemon as the application starts it. */
import { createReadStream } from "node:fs";
import { printer, runProgram } from "../program.ts";
import { startDaemon } from "../vavidurid/daemon.ts";
import { readOptions } from "../vavidurid/options.ts";

const print = printer("TAVW");
await runProgram(print, async () => {
  const options = readOptions(process.argv.slice(2));
  const { address, stop } = await startDaemon(options);
  print("INF", `gRPC server listening on ${address}`);
  // where signals don't reach a program, its parent closes this pipe
  if (options.pipeRx !== undefined) {
    createReadStream("", { fd: options.pipeRx })
      .resume()
      .once("close", () => process.emit("SIGINT"));
  }
  return stop;
});
