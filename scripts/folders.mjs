/**
 * Finds folders that import each other, directly or through others. Such folders can only be understood, moved and
 * tested together: move what they share to a module that both import.
 *
 * Type imports count. Tests and styles don't: nothing imports a test, and a style imports nothing.
 */
import { execFileSync } from "node:child_process";
import { existsSync, readFileSync } from "node:fs";
import { dirname, posix } from "node:path";
import { fileURLToPath } from "node:url";

const root = dirname(dirname(fileURLToPath(import.meta.url)));

/** @typedef {Map<string, Map<string, string>>} Graph  by folder, the folders that it imports, each with an example */

/** @param {Record<string, string>} sources texts by path @returns {Graph} */
const graphOf = (sources) => {
  const graph = /** @type {Graph} */ (new Map());
  for (const [file, text] of Object.entries(sources)) {
    const folder = posix.dirname(file);
    const imports = graph.get(folder) ?? new Map();
    graph.set(folder, imports);
    for (const [, specifier = ""] of text.matchAll(/\b(?:from|import\(|import)\s*"([.#][^"]+\.(?:tsx?|mjs))"/g)) {
      const imported = specifier.startsWith("#") ? specifier.slice(1) : posix.join(folder, specifier);
      const other = posix.dirname(imported);
      if (other !== folder) imports.set(other, `${file} imports ${imported}`);
    }
  }
  return graph;
};

/** @param {Graph} graph @param {string} start */
const reachableFrom = (graph, start) => {
  const found = new Set([start]);
  for (const folder of found) for (const other of graph.get(folder)?.keys() ?? []) found.add(other);
  return found;
};

/** For each group of folders that import each other, the imports that do it. @param {Record<string, string>} sources */
export const findFolderCycles = (sources) => {
  const graph = graphOf(sources);
  const reachable = new Map([...graph.keys()].map((folder) => [folder, reachableFrom(graph, folder)]));
  const seen = new Set();
  const cycles = [];
  for (const [folder, others] of reachable) {
    const group = [...others].filter((other) => reachable.get(other)?.has(folder));
    if (group.length === 1 || seen.has(folder)) continue;
    for (const member of group) seen.add(member);
    cycles.push(
      group.flatMap((from) =>
        [...(graph.get(from) ?? [])].flatMap(([to, example]) => (group.includes(to) ? example : [])),
      ),
    );
  }
  return cycles;
};

/** The project's own sources by path, without tests. */
export const readSources = (types = /\.(tsx?|mjs)$/) => {
  const listed = execFileSync("git", ["ls-files", "-co", "--exclude-standard"], { cwd: root, encoding: "utf8" });
  const files = listed.split("\n").filter((file) => types.test(file) && !file.includes(".test."));
  const texts = files.filter((file) => existsSync(posix.join(root, file)));
  return Object.fromEntries(texts.map((file) => [file, readFileSync(posix.join(root, file), "utf8")]));
};

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const cycles = findFolderCycles(readSources());
  for (const imports of cycles) console.error(`Folders import each other:\n  ${imports.join("\n  ")}`);
  if (cycles.length > 0) process.exitCode = 1;
}
