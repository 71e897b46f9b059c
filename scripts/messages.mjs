// Collects the English texts from their call sites into one catalogue (build/messages.json) and fails if an id has two
// different texts. Call sites are `<T id="…" m="…" />` and records `{ id: "…", m: "…" }` or `{ id: "…", defaultMessage:
// "…" }`. The texts are literals, or constants of the same file or of app/constants/.
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { parseSync } from "vite";

/** @typedef {{ id: string, text: string, file: string }} Message */
/** @typedef {{ type: string, [key: string]: unknown }} SyntaxNode */

const textKeys = ["m", "defaultMessage"];

/** @typedef {ReadonlyMap<string, string>} Constants */

/**
 * @param {any} node @param {Constants} [constants]
 * @returns {string | undefined} the text of a literal, a template without values, a constant, or joined ones
 */
const literal = (node, constants) => {
  if (node?.type === "JSXExpressionContainer") return literal(node.expression, constants);
  if (node?.type === "Identifier") return constants?.get(node.name);
  if (node?.type === "Literal") return typeof node.value === "string" ? node.value : undefined;
  if (node?.type === "TemplateLiteral" && node.quasis.length === 1) return node.quasis[0].value.cooked;
  if (node?.type !== "BinaryExpression" || node.operator !== "+") return undefined;
  const [left, right] = [literal(node.left, constants), literal(node.right, constants)];
  return left === undefined || right === undefined ? undefined : left + right;
};

/** @param {any} node @returns {[string, any][]} the named values of a record or an element */
const members = (node) => {
  if (node.type === "ObjectExpression") {
    return node.properties.map((/** @type {any} */ p) => [p.key?.name ?? p.key?.value, p.value]);
  }
  if (node.type === "JSXOpeningElement") {
    return node.attributes.map((/** @type {any} */ a) => [a.name?.name, a.value]);
  }
  return [];
};

/** @param {any} program @returns {Constants} the text constants at the top level of a file */
const constantsOf = (program) =>
  new Map(
    program.body.flatMap((/** @type {any} */ statement) => {
      const { declarations = [] } = statement.declaration ?? statement;
      return declarations.flatMap((/** @type {any} */ { id, init }) => {
        const text = literal(init);
        return text === undefined ? [] : [[id.name, text]];
      });
    }),
  );

/** @param {string} source @param {string} file @param {Constants} [shared] @returns {Message[]} */
export const messagesIn = (source, file, shared = new Map()) => {
  /** @type {Message[]} */
  const found = [];
  const { program } = parseSync(file, source);
  const constants = new Map([...shared, ...constantsOf(program)]);
  /** @param {any} node */
  const visit = (node) => {
    if (node === null || typeof node !== "object") return;
    if (node.type) {
      const named = new Map(members(node));
      const id = literal(named.get("id"));
      const text = textKeys.map((key) => literal(named.get(key), constants)).find((value) => value !== undefined);
      if (id !== undefined && text !== undefined) found.push({ id, text, file });
    }
    for (const child of Array.isArray(node) ? node : Object.values(node)) visit(child);
  };
  visit(program);
  return found;
};

/** @param {Message[]} messages @returns {{ catalogue: Record<string, string>, clashes: string[] }} */
export const catalogueOf = (messages) => {
  /** @type {Map<string, Message>} */
  const first = new Map();
  /** @type {string[]} */
  const clashes = [];
  for (const message of messages) {
    const known = first.get(message.id);
    if (!known) first.set(message.id, message);
    else if (known.text !== message.text) {
      clashes.push(`${message.id}: "${known.text}" (${known.file}) and "${message.text}" (${message.file})`);
    }
  }
  const ids = [...first.keys()].sort();
  return { catalogue: Object.fromEntries(ids.map((id) => [id, first.get(id)?.text ?? ""])), clashes };
};

/** The catalogue of the whole application. */
export const collect = () => {
  const files = readdirSync("app", { recursive: true, encoding: "utf8" })
    .filter((file) => /\.tsx?$/.test(file) && !/\.test\.tsx?$/.test(file))
    .map((file) => join("app", file));
  const read = (/** @type {string} */ file) => readFileSync(file, "utf8");
  const shared = files
    .filter((file) => file.startsWith(join("app/constants/")))
    .flatMap((file) => [...constantsOf(parseSync(file, read(file)).program)]);
  return catalogueOf(files.flatMap((file) => messagesIn(read(file), file, new Map(shared))));
};

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const { catalogue, clashes } = collect();
  mkdirSync("build", { recursive: true });
  writeFileSync("build/messages.json", `${JSON.stringify(catalogue, null, 2)}\n`);
  console.log(`${Object.keys(catalogue).length} texts in build/messages.json`);
  for (const clash of clashes) console.error(`Two texts for one id: ${clash}`);
  process.exitCode = clashes.length > 0 ? 1 : 0;
}
