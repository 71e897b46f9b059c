/** The C compiler, which only the local network's exchange library needs. */
import { execFileSync } from "node:child_process";
import { findProgram, tryToInstall } from "./programs.mjs";

export const findCompiler = () => findProgram("cc", "gcc", "clang");

/** For tests: installs a compiler where that is possible. Without one the exchange isn't tested. */
export const ensureCompiler = () => {
  if (!findCompiler()) tryToInstall("gcc", "libc6-dev");
  if (!findCompiler())
    console.warn("The exchange is NOT tested: there is no C compiler (Debian: apt-get install gcc libc6-dev).");
};

/** @param {string} source @param {string} library */
export const compileLibrary = (source, library) => {
  execFileSync(/** @type {string} */ (findCompiler()), ["-shared", "-fPIC", "-o", library, source]);
};
