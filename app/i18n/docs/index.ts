// The in-app documents: one markdown file per language and name. A language holds the documents that exist in it;
// English holds them all.

/** The documents of one language by name. */
export type DocumentIndex = Readonly<Record<string, string>>;

const files = import.meta.glob<string>("./*/*.md", { eager: true, query: "?raw", import: "default" });

const table: Record<string, Record<string, string>> = {};
for (const [path, text] of Object.entries(files)) {
  const [, language, name] = path.match(/^\.\/(.+)\/(.+)\.md$/) ?? [];
  table[language] = { ...table[language], [name]: text };
}

/** The document indexes by language key, which joins language and region with an underscore ("zh_HK"). */
export const Docs: Readonly<Record<string, DocumentIndex>> = table;

export default Docs;
