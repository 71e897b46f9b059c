import type { Nodes, Root } from "hast";
import Markdown from "react-markdown";
import remarkGfm from "remark-gfm";

const MAX_DEPTH = 100;
const MAX_NODES = 50_000;

/** Throws if drawing the tree could overflow the stack or take minutes. */
const checkSize = (root: Root): void => {
  let level: Nodes[] = [root];
  let count = 0;
  for (let depth = 0; level.length > 0; depth++) {
    count += level.length;
    if (depth > MAX_DEPTH || count > MAX_NODES) throw new RangeError("The proposal has too many parts");
    level = level.flatMap((node) => ("children" in node ? node.children : []));
  }
};

/** Returns the elements of a Markdown text, with every address as it was written. */
export const parseProposal = (text: string): Root => {
  let parsed: Root = { type: "root", children: [] };
  const take = () => (root: Root) => {
    parsed = root;
    return { ...root, children: [] };
  };
  Markdown({ children: text, remarkPlugins: [remarkGfm], rehypePlugins: [take] });
  checkSize(parsed);
  return parsed;
};
