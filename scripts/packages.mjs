/** Installs the packages in the lock file, unless they are installed already. */
import { execSync } from "node:child_process";
import { existsSync, readFileSync, statSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";

const root = dirname(dirname(fileURLToPath(import.meta.url)));
const wanted = join(root, "package-lock.json");
const installed = join(root, "node_modules/.package-lock.json");

/** @param {string} file @returns {Record<string, { version?: string, optional?: boolean }>} */
const packagesOf = (file) => JSON.parse(readFileSync(file, "utf8")).packages;

const areInstalled = () => {
  if (!existsSync(installed)) return false;
  if (statSync(installed).mtimeMs >= statSync(wanted).mtimeMs) return true;
  const there = packagesOf(installed);
  return Object.entries(packagesOf(wanted)).every(
    ([path, { version, optional }]) => path === "" || optional || there[path]?.version === version,
  );
};

export const installPackages = () => {
  if (areInstalled()) return;
  console.log("Installing packages…");
  // `npm ci` would first delete the installed packages, which other processes may be using
  const command = existsSync(installed) ? "install" : "ci";
  // without `--prefix`, npm would take a parent folder for the project if a `package.json` there says so, and run its scripts;
  // without `--include=dev`, NODE_ENV=production would make npm delete what builds the application
  execSync(`npm ${command} --prefix=. --include=dev --no-audit --no-fund --loglevel=error`, {
    cwd: root,
    stdio: ["ignore", "ignore", "inherit"],
  });
};
