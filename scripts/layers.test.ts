/** Checks each lint rule for imports with a forbidden one: those that separate the layers of app/, and cycles. */
import { spawnSync } from "node:child_process";
import { cpSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { afterAll, expect, it } from "vitest";

const root = join(import.meta.dirname, "..");

/** `error` is a part of the expected message; without it the import is allowed. */
const cases: { file: string; line: string; error?: string }[] = [
  // the layers in order, from the lowest
  { file: "app/constants/a.ts", line: `import "#app/helpers/b.ts";`, error: "below everything else" },
  { file: "app/helpers/a.ts", line: `import "#app/config/b.ts";`, error: "run in every process" },
  { file: "app/helpers/b.ts", line: `import "./files.ts";`, error: "run in every process" },
  { file: "app/helpers/files.ts", line: `import "node:fs";` },
  { file: "app/config/a.ts", line: `import "#app/main_dev/b.ts";`, error: "the configuration imports" },
  { file: "app/i18n/a.ts", line: `import "#app/store/b.ts";`, error: "texts import" },
  { file: "app/main_dev/a.ts", line: `import "#app/wallet/b.ts";`, error: "the main process stands beside" },
  { file: "app/wallet/a.ts", line: `import "#app/actions/b.ts";`, error: "the bridge stands beside" },
  { file: "app/reducers/a.ts", line: `import "#app/components/B.tsx";`, error: "reducers calculate" },
  { file: "app/actions/a/a.ts", line: `import "#app/components/B.tsx";`, error: "import no components" },
  { file: "app/actions/a/b.ts", line: `import "#app/helpers/files.ts";`, error: "import no components" },
  { file: "app/actions/a/c.ts", line: `import "#app/middleware/walletHistory.ts";` },
  { file: "app/du-do/a.ts", line: `import "node:fs";`, error: "know nothing of the application" },
  { file: "app/components/a/A.tsx", line: `import "#app/helpers/files.ts";`, error: "reaches the outside through" },
  { file: "app/components/a/B.tsx", line: `const b = import("#app/main_dev/b.ts");`, error: "reaches the outside" },
  // rules for all of app/
  { file: "app/main.development.ts", line: `import "../simnet/a.ts";`, error: "by its #app/ name" },
  { file: "app/actions/a.ts", line: `import "../main_dev/b.ts";`, error: "by its #app/ name" },
  { file: "app/actions/a/d.ts", line: `import "../../main_dev/b.ts";`, error: "by its #app/ name" },
  { file: "app/actions/a/e.ts", line: `const b = import("../../main_dev/b.ts");`, error: "by its #app/ name" },
  { file: "app/actions/a/f.ts", line: `export * from "../b/b.ts";` },
  {
    file: "app/components/a/b/c/d/e/f/g/A.tsx",
    line: `import "${"../".repeat(8)}store/b.ts";`,
    error: "by its #app/ name",
  },
  { file: "app/components/a/b/B.tsx", line: `import type { A } from "../A.tsx";`, error: "shares with its parts" },
  { file: "app/components/a/b/C.tsx", line: `import "../hooks/useA.ts";` },
  { file: "app/actions/b.ts", line: `import "#simnet/b.ts";`, error: "knows nothing of its tests" },
  { file: "app/actions/c.ts", line: `import "#test/b.ts";`, error: "knows nothing of its tests" },
  { file: "app/actions/c.test.ts", line: `import "#test/b.ts";` },
  { file: "app/main_dev/b.ts", line: `import { ipcMain } from "electron";`, error: "they check who calls" },
  { file: "app/main_dev/c.ts", line: `electron.ipcMain.handle("b", b);`, error: "they check who calls" },
  { file: "app/wallet/b.ts", line: `import { ipcRenderer } from "electron";`, error: "they check who calls" },
  { file: "app/wallet/preload.ts", line: `import { ipcRenderer } from "electron";` },
  // files that import each other
  { file: "app/actions/d/a.ts", line: `import "../e/b.ts";`, error: "part of a cycle" },
  { file: "app/actions/e/b.ts", line: `import "#app/actions/d/a.ts";`, error: "part of a cycle" },
];

/**
 * The cases are written to a temporary folder, so the forbidden imports never lie among the
 * project's own sources.
 */
const project = mkdtempSync(join(tmpdir(), "quelmont-layers-"));
afterAll(() => rmSync(project, { recursive: true }));

/**
 * Lints all cases in a single run and returns what the import rules report, for the tests to pick
 * out by path.
 */
const lint = () => {
  // Each file keeps its relative path, since the linter runs inside the copy and finds its
  // configuration there. `cpSync` also creates the missing `scripts` folder.
  for (const name of ["biome.json", "package.json", "scripts/layers.grit", ".gitignore"])
    cpSync(join(root, name), join(project, name));
  // Every file must exist before the linter starts: the cycle between app/actions/d/a.ts and
  // app/actions/e/b.ts only shows when both are there. Each case needs a path of its own, or a
  // later one would overwrite an earlier one.
  for (const { file, line } of cases) {
    mkdirSync(dirname(join(project, file)), { recursive: true });
    writeFileSync(join(project, file), line);
  }
  const biome = join(root, "node_modules/.bin/biome");
  // The linter exits with an error code because the cases break rules; `spawnSync` returns the
  // output even then, where `execFileSync` would throw. Without the limit lifted, diagnostics
  // beyond the default number would be left out, and their cases would fail.
  const { stdout } = spawnSync(biome, ["lint", "--reporter=json", "--max-diagnostics=none"], { cwd: project });
  const { diagnostics } = JSON.parse(String(stdout)) as {
    diagnostics: { category: string; message: string; location: { path: string } }[];
  };
  // Other rules may also object to such fragments, for example to the unused `const b`. Their
  // reports are dropped, or an allowed import could fail for an unrelated reason.
  return diagnostics.filter(({ category }) => /^plugin$|noRestrictedImports$|noImportCycles$/.test(category));
};
/**
 * Runs while the file loads, once for all cases. If the linter gives no readable JSON, this throws
 * and no case passes by mistake.
 */
const diagnostics = lint();

it.each(cases)("$file: $line", ({ file, error }) => {
  // The paths in the report are relative to the linter's working directory, so they equal those of
  // the cases.
  const messages = diagnostics.filter(({ location }) => location.path === file).map(({ message }) => message);
  // A forbidden import needs at least one message with the expected part, and may have more. An
  // allowed one, like `node:fs` in app/helpers/files.ts, must have none at all.
  expect(messages).toEqual(error ? expect.arrayContaining([expect.stringContaining(error)]) : []);
});
