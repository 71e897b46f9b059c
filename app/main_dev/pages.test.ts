import { existsSync } from "node:fs";
import { join } from "node:path";
import { expect, it } from "vitest";
import { pages, sendOwnFile } from "./pages.ts";

it.each(["..%2findex.html", "..%5cindex.html", "..\\index.html", "%2e%2e/index.html", "pages.ts", "missing.html"])(
  "sends pages no file outside of their folder, and no other kind: %s",
  async (path) => {
    expect(existsSync(join(import.meta.dirname, "../index.html"))).toBe(true);
    const answer = await sendOwnFile({ url: new URL(`/${path}`, pages.wallet).href });
    expect(answer.type).toBe("error");
  },
);
