/** Finds the Chromium that shows pages outside the application, such as the gallery; installs it where possible. */
import { findProgram, MissingProgram, tryToInstall } from "./programs.mjs";

export const findChromium = () =>
  process.env.QUELMONT_CHROMIUM ?? findProgram("chromium", "chromium-browser", "google-chrome-stable", "google-chrome");

export const ensureChromium = () => {
  if (!findChromium()) tryToInstall("chromium");
  const found = findChromium();
  if (!found) throw new MissingProgram("Install Chromium (Debian: apt-get install chromium).");
  return found;
};
