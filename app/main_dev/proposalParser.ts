import { join } from "node:path";
import { type UtilityProcess, utilityProcess } from "electron";

const TIMEOUT_MS = 20_000;

let running: UtilityProcess | undefined;

/**
 * Parses a proposal's text in a process of its own, since a few malicious lines can take minutes. A worker of the page could
 * do that, too, but a page that may have workers can read any file with them. Returns JSON; rejects for a text that takes
 * too long, can't be drawn, or is followed by another one.
 */
export const parseInProcess = (text: string): Promise<string> => {
  running?.kill();
  const parser = utilityProcess.fork(join(import.meta.dirname, "parser.js"), [], { serviceName: "Proposal parser" });
  running = parser;
  return new Promise((resolve, reject) => {
    const timeout = setTimeout(() => parser.kill(), TIMEOUT_MS);
    parser.once("message", (parsed) => {
      resolve(parsed);
      parser.kill();
    });
    parser.once("exit", () => {
      clearTimeout(timeout);
      if (running === parser) running = undefined;
      reject(new Error("The proposal can't be shown"));
    });
    parser.postMessage(text);
  });
};
