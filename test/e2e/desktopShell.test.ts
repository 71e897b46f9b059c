/** The desktop shell, seen through a small application that uses all of it. */
import { join } from "node:path";
import { expect, it } from "vitest";
import { startApplication } from "../harness/application.ts";

const folder = join(import.meta.dirname, "example");

/**
 * Waits until the page has set `greetings`, so that a test does not evaluate anything in a
 * half-loaded page.
 */
const start = async () => {
  const example = await startApplication({ folder });
  const page = await example.page(/index\.html/);
  await page.waitForFunction("window.greetings");
  return { example, page };
};

it("runs the preload before the page's scripts", async () => {
  const { page } = await start();
  // `typeof require` is read in the page, where Node must be absent, while `hasNode()` answers
  // from behind the bridge, where it must be present.
  expect(await page.evaluate("[bridgeAtStart, typeof require, bridge.constants, bridge.hasNode()]")).toEqual([
    "object",
    "undefined",
    { answer: 42, nothing: undefined, bytes: expect.anything() },
    true,
  ]);
});
