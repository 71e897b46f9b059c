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
