import "./scripts/environment.mjs";
import { defineConfig } from "vitest/config";

// A test that draws components says so in its first line: // @vitest-environment happy-dom
export default defineConfig({
  test: {
    restoreMocks: true,
    // prints what a test wrote only if it failed
    silent: "passed-only",
    // a busy machine is no fault
    expect: { poll: { timeout: 60_000 } },
    hookTimeout: 120_000,
    projects: [
      {
        extends: true,
        test: {
          name: "unit",
          include: ["{app,proto,simnet,scripts}/**/*.test.{ts,tsx}"],
          setupFiles: ["test/ownHome.ts", "test/setup.ts"],
          testTimeout: 120_000,
        },
      },
      {
        // each of these starts the whole application
        extends: true,
        test: {
          name: "e2e",
          include: ["test/e2e/**/*.test.ts"],
          globalSetup: "test/harness/build.ts",
          setupFiles: "test/ownHome.ts",
          testTimeout: 480_000,
        },
      },
    ],
  },
});
