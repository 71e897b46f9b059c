import { defineConfig } from "vitest/config";

// A test that draws components says so in its first line: // @vitest-environment happy-dom
export default defineConfig({
  test: {
    include: ["{app,proto,shell,simnet,scripts}/**/*.test.{ts,tsx}"],
    environment: "node",
    restoreMocks: true,
  },
});
