/**
 * Compares the style modules with the components that import them. Types don't: TypeScript accepts every class name of
 * a style module, and one without a rule is `undefined` at run time.
 */
import { posix } from "node:path";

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
