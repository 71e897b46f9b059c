/** Builds once for all the applications that the tests start. */
import { existsSync } from "node:fs";
import { join } from "node:path";
import { buildAll } from "../../scripts/build.mjs";

export const setup = async (): Promise<void> => {
  try {
    await buildAll();
  } catch (error) {
    // `npm test` fails before it comes here; a single test may go on while someone else's page is half written
    if (!existsSync(join(import.meta.dirname, "../../build/app/dist/app.html"))) throw error;
    console.warn(
      `\nTHE BUILD FAILED: parts of the application are as they were before.\n${String(error).slice(0, 500)}\n`,
    );
  }
};
