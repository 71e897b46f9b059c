/** Builds the application, and finds Electron, once for all tests. */
import { existsSync } from "node:fs";
import { join } from "node:path";
import { buildAll } from "../../scripts/build.mjs";
import { ensureElectron } from "../../scripts/electron.mjs";

export const setup = async (): Promise<void> => {
  await ensureElectron({ isLocal: true });
  try {
    await buildAll();
  } catch (error) {
    // `npm test` fails earlier; a single test may continue with the last build while somebody is editing the code
    if (!existsSync(join(import.meta.dirname, "../../build/app/dist/app.html"))) throw error;
    console.warn(
      `\nTHE BUILD FAILED: parts of the application are as they were before.\n${String(error).slice(0, 500)}\n`,
    );
  }
};
