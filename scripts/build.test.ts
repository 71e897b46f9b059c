/*
 * Runs a real Vite build of one helper with the `checkReads` plugin, and expects it to fail when
 * `reads` leaves out a folder that the helper imports from.
 */
import { join } from "node:path";
import { build } from "vite";
import { expect, it } from "vitest";
import { checkReads } from "./build.mjs";

const root = join(import.meta.dirname, "..");

it.each([
  { reads: ["app/constants", "app/helpers"], forgotten: undefined },
  { reads: ["app/helpers"], forgotten: /this target also reads app\/constants\// },
])("a target that reads $reads forgets $forgotten", async ({ reads, forgotten }) => {
  const plugins = [checkReads(reads)];
  // Nothing is written, so the test leaves `build/` alone.
  const options = { ssr: join(root, "app/helpers/errors.ts"), write: false };
  const built = build({ configFile: false, root, logLevel: "silent", plugins, build: options });
  if (forgotten) await expect(built).rejects.toThrow(forgotten);
  else await built;
});
