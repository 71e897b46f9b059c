/** Finds the Chromium that shows the windows when Electron's binary is not available; installs it where possible. */
import { MissingProgram } from "./electron.mjs";
import { canInstall, findProgram, installFromDebian, isProgram } from "./programs.mjs";

const names = ["chromium", "chromium-browser", "google-chrome-stable", "google-chrome", "chrome", "microsoft-edge"];
const elsewhere = [
  "/Applications/Chromium.app/Contents/MacOS/Chromium",
  "/Applications/Google Chrome.app/Contents/MacOS/Google Chrome",
];

/** The program in QUELMONT_CHROMIUM, or else the first one on PATH; undefined when there is none. */
export const findChromium = () => {
  const chosen = process.env.QUELMONT_CHROMIUM;
  if (chosen) return isProgram(chosen) ? chosen : undefined;
  return findProgram(names, elsewhere);
};

/**
 * Returns Chromium's path. If there is none, installs Debian's package as root, or else throws an error that says what
 * to do.
 */
export const ensureChromium = () => {
  const found = findChromium();
  if (found) return found;
  const advice = "Install Chromium (Debian: apt-get install chromium) or name one in QUELMONT_CHROMIUM.";
  if (process.env.QUELMONT_CHROMIUM || !canInstall()) throw new MissingProgram(advice);
  installFromDebian("chromium", "fonts-liberation");
  const installed = findChromium();
  if (!installed) throw new MissingProgram(advice);
  return installed;
};
