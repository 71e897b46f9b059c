import { existsSync } from "node:fs";
import { log } from "./logging.ts";
import { getExecutablePath } from "./paths.ts";

/** Command-line options for the started programs. */
export type ProgramOptions = {
  /** `--debug`: a program's output is also written to the main process's own output */
  isDebug: boolean;
  /** `--custombinpath` */
  customBinPath?: string;
  /** `--extrawalletargs` */
  extraWalletArgs?: string;
};

let options: ProgramOptions = { isDebug: false };

/** Called once, after the command line was parsed and before any program is started. */
export const setProgramOptions = (given: ProgramOptions): void => {
  options = given;
};

export const getProgramOptions = (): ProgramOptions => options;

/** Finds the path of one of the programs. `name` and `place` are only used in messages. */
export const findExecutable = (program: string, name: string, place = ". Expected to find it at"): string => {
  const executable = getExecutablePath(program, options.customBinPath);
  if (existsSync(executable)) return executable;
  log("error", `The ${name} executable does not exist. Expected to find it at ${executable}`);
  throw new Error(`The ${name} executable does not exist${place} ${executable}`);
};
