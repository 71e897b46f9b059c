/*
 * Checks the search for folder cycles twice: on four invented files given as texts, then on the
 * project's own sources.
 */
import { expect, it } from "vitest";
import { findFolderCycles, readSources } from "./folders.mjs";

it("finds folders that import each other through a third one", () => {
  // The cycle runs from app/list through app/list/row and app/entries back to app/list. The folder
  // app imports app/list too, but nothing imports app, so its import isn't reported.
  const sources = {
    "app/list/List.tsx": `import { Row } from "./row/Row.tsx";\nimport styles from "../List.module.css";`,
    "app/list/row/Row.tsx": `import type { Entry } from "#app/entries/entries.ts";`,
    "app/entries/entries.ts": `export const load = () => import("../list/entry.ts");`,
    "app/page.ts": `import "./list/List.tsx";`,
  };
  expect(findFolderCycles(sources)).toEqual([
    [
      "app/list/List.tsx imports app/list/row/Row.tsx",
      "app/list/row/Row.tsx imports app/entries/entries.ts",
      "app/entries/entries.ts imports app/list/entry.ts",
    ],
  ]);
});

it("no folder of the project imports one that imports it", () => {
  expect(findFolderCycles(readSources())).toEqual([]);
});
