/** Finds the Chromium that draws the windows where Electron's binary can't be had; installs it where that is allowed. */
import { execFileSync } from "node:child_process";
import { accessSync, constants, existsSync } from "node:fs";
import { delimiter, join } from "node:path";

const names = ["chromium", "chromium-browser", "google-chrome-stable", "google-chrome", "chrome", "microsoft-edge"];
const elsewhere = [
  "/Applications/Chromium.app/Contents/MacOS/Chromium",
  "/Applications/Google Chrome.app/Contents/MacOS/Google Chrome",
];

/** @param {string} file */
const isProgram = (file) => {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
};

/** The setting QUELMONT_CHROMIUM, else the first one on PATH; nothing when there is none. */
export const findChromium = () => {
  const chosen = process.env.QUELMONT_CHROMIUM;
  if (chosen) return isProgram(chosen) ? chosen : undefined;
  const folders = (process.env.PATH ?? "").split(delimiter).filter(Boolean);
  return [...names.flatMap((name) => folders.map((folder) => join(folder, name))), ...elsewhere].find(isProgram);
};

const canInstall = () =>
  process.getuid?.() === 0 && existsSync("/etc/debian_version") && existsSync("/usr/bin/apt-get");

/** Nothing here can draw a window; the message says what to install. */
export class MissingProgram extends Error {}

/** Answers the program; installs Debian's when there is none and this user may, else fails with what to do. */
export const ensureChromium = () => {
  const found = findChromium();
  if (found) return found;
  const advice = "Install Chromium (Debian: apt-get install chromium) or name one in QUELMONT_CHROMIUM.";
  if (process.env.QUELMONT_CHROMIUM || !canInstall()) throw new MissingProgram(advice);
  console.log("Installing Debian's chromium…");
  const apt = (/** @type {string[]} */ ...args) =>
    execFileSync("apt-get", ["-q", "-y", ...args], {
      env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" },
      stdio: ["ignore", "ignore", "inherit"],
    });
  apt("update");
  apt("install", "--no-install-recommends", "chromium", "fonts-liberation");
  const installed = findChromium();
  if (!installed) throw new MissingProgram(advice);
  return installed;
};
