/** The simulated full node, as the application starts it. */
import { printer, runProgram } from "../program.ts";
import { startNode } from "../vava/node.ts";
import { readOptions } from "../vava/options.ts";

const print = printer("TAVD");
await runProgram(print, () => startNode(readOptions(process.argv.slice(2)), print));
