/** Finds the system programs that the project needs, and installs Debian's packages as root. */
import { execFileSync } from "node:child_process";
import { accessSync, constants, existsSync } from "node:fs";
import { delimiter, join } from "node:path";

/** Thrown when something is missing that only the user can install. The message is one line that says what to do. */
export class MissingProgram extends Error {}

/** @param {string} file */
const isProgram = (file) => {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
};

/** The first of these programs that is on PATH. @param {string[]} names */
export const findProgram = (...names) => {
  const folders = (process.env.PATH ?? "").split(delimiter).filter(Boolean);
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(isProgram);
};

/**
 * Installs Debian's packages where that is possible. The caller checks again for what it needs, and otherwise says what
 * is missing.
 * @param {string[]} packages
 */
export const tryToInstall = (...packages) => {
  if (process.getuid?.() !== 0 || !existsSync("/etc/debian_version") || !findProgram("apt-get")) return;
  console.log(`Installing ${packages.join(", ")}…`);
  const apt = (/** @type {string[]} */ ...args) =>
    execFileSync("apt-get", ["-q", "-y", ...args], {
      env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" },
      stdio: ["ignore", "ignore", "inherit"],
    });
  try {
    apt("update");
    apt("install", "--no-install-recommends", ...packages);
  } catch {
    // apt-get has printed the reason
  }
};
