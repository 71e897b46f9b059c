/*
 * Checks that, without a path in the environment, the library is sought in the application's own
 * folder, even when the process runs elsewhere and a folder for other programs is set.
 */
import path from "node:path";
import { expect, it, vi } from "vitest";
import { getLibraryPath } from "./libtradec.ts";
import { setProgramOptions } from "./programOptions.ts";

it("the exchange library is never loaded from the working directory", () => {
  vi.stubEnv("QUELMONT_LIBTRADEC", undefined);
  setProgramOptions({ isDebug: false, customBinPath: "/programs" });
  const application = path.resolve(import.meta.dirname, "../..");
  vi.spyOn(process, "cwd").mockReturnValue("/tmp/downloads");
  expect(getLibraryPath()).toBe(path.join(application, "modules/dex/libtradec/libtradec.so"));
});
