/** The wallet daemon as the application starts it. */
import { startDaemon } from "../vavidurid/daemon.ts";
import { readOptions } from "../vavidurid/options.ts";

const log = (level: string, text: string): void => {
  const time = new Date().toISOString().replace("T", " ").slice(0, -1);
  console.log(`${time} [${level}] TAVW: ${text}`);
};

try {
  const options = readOptions(process.argv.slice(2));
  const daemon = await startDaemon(options);
  log("INF", `gRPC server listening on ${daemon.address}`);
  const stop = async (): Promise<void> => {
    log("INF", "Shutting down");
    await daemon.stop();
    process.exit(0);
  };
  process.once("SIGINT", stop);
  process.once("SIGTERM", stop);
} catch (error) {
  log("ERR", (error as Error).message);
  process.exitCode = 1;
}
