/** The C compiler, which only the local network's exchange library needs. */
import { execFileSync } from "node:child_process";
import { canInstall, findProgram, installFromDebian } from "./programs.mjs";

export const findCompiler = () => findProgram(["cc", "gcc", "clang"]);

/**
 * For tests: if there is no compiler, installs Debian's package as root. Without a compiler the exchange isn't tested.
 */
export const ensureCompiler = () => {
  if (findCompiler()) return;
  if (canInstall()) installFromDebian("gcc", "libc6-dev");
  else console.warn("The exchange is NOT tested: there is no C compiler (Debian: apt-get install gcc libc6-dev).");
};

/** @param {string} source @param {string} library */
export const compileLibrary = (source, library) => {
  execFileSync(/** @type {string} */ (findCompiler()), ["-shared", "-fPIC", "-o", library, source]);
};
