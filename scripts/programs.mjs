/** Finds the system programs that the project needs, and installs Debian's packages as root. */
import { execFileSync } from "node:child_process";
import { accessSync, constants, existsSync } from "node:fs";
import { delimiter, join } from "node:path";

/** @param {string} file */
export const isProgram = (file) => {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
};

/**
 * The first of these programs that is on PATH, or else in one of the other folders.
 * @param {string[]} names
 * @param {string[]} [elsewhere]
 */
export const findProgram = (names, elsewhere = []) => {
  const folders = (process.env.PATH ?? "").split(delimiter).filter(Boolean);
  return [...names.flatMap((name) => folders.map((folder) => join(folder, name))), ...elsewhere].find(isProgram);
};

export const canInstall = () =>
  process.getuid?.() === 0 && existsSync("/etc/debian_version") && existsSync("/usr/bin/apt-get");

/** @param {string[]} packages */
export const installFromDebian = (...packages) => {
  console.log(`Installing Debian's ${packages[0]}…`);
  const apt = (/** @type {string[]} */ ...args) =>
    execFileSync("apt-get", ["-q", "-y", ...args], {
      env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" },
      stdio: ["ignore", "ignore", "inherit"],
    });
  apt("update");
  apt("install", "--no-install-recommends", ...packages);
};
