import { defineConfig } from "vitest/config";

// A test that draws components says so in its first line: // @vitest-environment happy-dom
export default defineConfig({
  test: {
    restoreMocks: true,
    projects: [
      {
        extends: true,
        test: {
          name: "unit",
          include: ["{app,proto,shell,simnet,scripts}/**/*.test.{ts,tsx}"],
          // a busy machine is no fault
          testTimeout: 30_000,
        },
      },
      {
        // each of these starts the whole application
        extends: true,
        test: {
          name: "e2e",
          include: ["test/e2e/**/*.test.ts"],
          globalSetup: "test/harness/build.ts",
          testTimeout: 60_000,
          hookTimeout: 60_000,
        },
      },
    ],
  },
});
