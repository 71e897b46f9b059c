import { existsSync } from "node:fs";
import { log } from "./logging.ts";
import { getExecutablePath } from "./paths.ts";

/** What the command line says about the programs to start. */
export type ProgramOptions = {
  /** `--debug`: what a program writes also goes to the main process's own output */
  isDebug: boolean;
  /** `--custombinpath` */
  customBinPath?: string;
  /** `--extrawalletargs` */
  extraWalletArgs?: string;
};

let options: ProgramOptions = { isDebug: false };

/** Called once, when the command line was read and before anything is started. */
export const setProgramOptions = (given: ProgramOptions): void => {
  options = given;
};

export const getProgramOptions = (): ProgramOptions => options;

/** Finds a program of ours. Its users know it by another name; the failure's last words differ by program. */
export const findExecutable = (program: string, name: string, place = ". Expected to find it at"): string => {
  const executable = getExecutablePath(program, options.customBinPath);
  if (existsSync(executable)) return executable;
  log("error", `The ${name} executable does not exist. Expected to find it at ${executable}`);
  throw new Error(`The ${name} executable does not exist${place} ${executable}`);
};
