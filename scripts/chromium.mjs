/** Finds the Chromium that draws the windows where Electron's binary can't be had; installs it where that is allowed. */
import { canInstall, findProgram, installFromDebian, isProgram } from "./programs.mjs";

const names = ["chromium", "chromium-browser", "google-chrome-stable", "google-chrome", "chrome", "microsoft-edge"];
const elsewhere = [
  "/Applications/Chromium.app/Contents/MacOS/Chromium",
  "/Applications/Google Chrome.app/Contents/MacOS/Google Chrome",
];

/** The setting QUELMONT_CHROMIUM, else the first one on PATH; nothing when there is none. */
export const findChromium = () => {
  const chosen = process.env.QUELMONT_CHROMIUM;
  if (chosen) return isProgram(chosen) ? chosen : undefined;
  return findProgram(names, elsewhere);
};

/** Nothing here can draw a window; the message says what to install. */
export class MissingProgram extends Error {}

/** Answers the program; installs Debian's when there is none and this user may, else fails with what to do. */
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
