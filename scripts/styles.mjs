/**
 * Compares the style modules with the components that import them. Types don't: TypeScript accepts every class name of
 * a style module, and one without a rule is `undefined` at run time.
 */
import { execFileSync } from "node:child_process";
import { existsSync, readFileSync } from "node:fs";
import { posix } from "node:path";
import { fileURLToPath } from "node:url";

const root = fileURLToPath(new URL("..", import.meta.url));

/** @param {string} css */
const classesIn = (css) => {
  const selectors = css.replaceAll(/\/\*.*?\*\//gs, "").match(/[^{};]+(?=\{)/g) ?? [];
  return new Set(selectors.flatMap((selector) => selector.match(/(?<=\.)[a-z_][\w-]*/gi) ?? []));
};

/**
 * Every use of a style module in a component. `name` is missing where the component computes it or passes the module on.
 *
 * @param {string} file @param {string} code
 */
const usesOf = (file, code) =>
  [...code.matchAll(/import (\w+) from "([.#][^"]+\.module\.css)"/g)].flatMap(([line, styles, path = ""]) => {
    const module = path.startsWith("#") ? path.slice(1) : posix.join(posix.dirname(file), path);
    const uses = code.replace(line, "").matchAll(new RegExp(`(?<![\\w.])${styles}(?:\\.(\\w+)|[[},)])`, "g"));
    return Array.from(uses, ([, name]) => ({ file, module, name }));
  });

/** The project's components and style modules by path, without tests. */
export const readSources = () => {
  const listed = execFileSync("git", ["ls-files", "-co", "--exclude-standard"], { cwd: root, encoding: "utf8" });
  const files = listed.split("\n").filter((file) => /\.(tsx?|module\.css)$/.test(file) && !file.includes(".test."));
  const texts = files.filter((file) => existsSync(posix.join(root, file)));
  return Object.fromEntries(texts.map((file) => [file, readFileSync(posix.join(root, file), "utf8")]));
};

/**
 * Lists the classes that a component uses without a rule, and those that no component uses.
 *
 * @param {Record<string, string>} sources texts by path: components and style modules
 */
export const findClassErrors = (sources) => {
  const texts = Object.entries(sources);
  const uses = texts.flatMap(([file, text]) => (file.endsWith(".css") ? [] : usesOf(file, text)));
  return texts.flatMap(([module, css]) => {
    if (!module.endsWith(".module.css")) return [];
    const classes = classesIn(css);
    const ofModule = uses.filter((use) => use.module === module);
    const missing = ofModule.filter(({ name }) => name && !classes.has(name));
    const isAnyUsed = ofModule.some(({ name }) => !name);
    const unused = isAnyUsed ? [] : [...classes].filter((name) => !ofModule.some((use) => use.name === name));
    return [
      ...missing.map(({ file, name }) => `${file} uses .${name}, which is not in ${module}`),
      ...unused.map((name) => `Nothing uses .${name} of ${module}`),
    ];
  });
};
