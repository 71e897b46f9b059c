/*
 * Tries addresses on the lookup of page files: a percent sign left in the path is refused, and
 * plain dots can't climb above the root.
 */
import { join } from "node:path";
import { expect, it } from "vitest";
import { findOwnFile, pages } from "./pages.ts";

it.each(["..%2findex.html", "..%5cindex.html", "%2e%2e%2findex.html", "a%00.html"])(
  "finds no file outside of the pages' folder: %s",
  (path) => {
    expect(findOwnFile(new URL(`/${path}`, pages.wallet).href)).toEqual({ error: expect.any(Number) });
  },
);

it("finds a page's file, whatever the dots in its address", () => {
  // The dots resolve to `/dist/app.html`.
  const { path, headers } = findOwnFile("quelmont://app/../dist/../../dist/app.html?a#b");
  expect(path).toBe(join(import.meta.dirname, "dist/app.html"));
  expect(headers?.["Content-Security-Policy"]).toContain("worker-src 'none'");
});
