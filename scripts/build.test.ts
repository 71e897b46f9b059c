import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { dirname, join, relative } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { recordInputs } from "./build.mjs";

const root = join(import.meta.dirname, "..");

it("records every file on which a build depends, also those that no module imports", async () => {
  mkdirSync(join(root, "build"), { recursive: true });
  const folder = mkdtempSync(join(root, "build/inputs-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const files = {
    "index.ts": `import "./page.css"; import { a } from "./a.ts"; import type { B } from "./types.ts";
export const texts = import.meta.glob("./texts/*.json");
export const picture: B = new URL("./picture.svg", import.meta.url).href + a;`,
    // a folder above the module is no input: its files change with every build
    "a.ts": `export const a = "../..";`,
    "types.ts": `export type B = string;`,
    "page.css": `@import "./base.css";`,
    "base.css": `body { background: url(./ground.svg) }`,
    "ground.svg": "<svg/>",
    "picture.svg": "<svg/>",
    "texts/en.json": "{}",
  };
  for (const [name, text] of Object.entries(files)) {
    mkdirSync(dirname(join(folder, name)), { recursive: true });
    writeFileSync(join(folder, name), text);
  }

  const inputs = new Set<string>();
  const { build } = await import("vite");
  await build({
    configFile: false,
    root: folder,
    logLevel: "error",
    plugins: [recordInputs(inputs)],
    build: { write: false, rolldownOptions: { input: join(folder, "index.ts") } },
  });
  const recorded = [...inputs].map((file) => relative(folder, join(root, file))).sort();
  // `texts` stands for a folder's whole content, and type-only imports leave no trace in a build
  expect(recorded.filter((file) => file !== "texts/en.json")).toEqual([
    "a.ts",
    "base.css",
    "ground.svg",
    "index.ts",
    "page.css",
    "picture.svg",
    "texts",
  ]);
});
