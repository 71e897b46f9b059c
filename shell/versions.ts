/** The versions in `process.versions` that an application reads. */
import { execFileSync } from "node:child_process";
import { readFileSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { devDependencies } from "../package.json";

/** Chromium takes long to report its version: it is cached beside the shell until the program changes. */
const versionOf = (program: string): string => {
  const file = join(import.meta.dirname, "chromium.json");
  const asked = `${program} ${statSync(program).mtimeMs}`;
  try {
    const known = JSON.parse(readFileSync(file, "utf8"));
    if (known.asked === asked) return known.version;
  } catch {
    // not cached yet, or another process is writing the cache
  }
  const answer = execFileSync(program, ["--version"], { encoding: "utf8", stdio: ["ignore", "pipe", "ignore"] });
  const version = /\d+(\.\d+)+/.exec(answer)?.[0] ?? "unknown";
  writeFileSync(file, JSON.stringify({ asked, version }));
  return version;
};

/** `electron` is the release whose interface the shell implements. */
export const shellVersions = (chromium: string) => ({
  electron: devDependencies.electron,
  chrome: versionOf(chromium),
});
