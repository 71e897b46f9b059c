/**
 * Starts, supervises and stops the external programs.
 *
 * `supervise.ts` contains what is common to all of them, `child.ts` handles a single process; each program has a module
 * of its own.
 */
export * from "./daemonIpc.ts";
export * from "./dex.ts";
export * from "./libtradec.ts";
export * from "./nodeConnection.ts";
export * from "./openWallet.ts";
export * from "./programOptions.ts";
export * from "./stopPrograms.ts";
export * from "./trezord.ts";
export * from "./vava.ts";
export * from "./vavidurid.ts";
export * from "./zerira.ts";
