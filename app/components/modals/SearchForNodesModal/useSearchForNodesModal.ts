import { useMemo, useState } from "react";
import { useIntl } from "react-intl";
import * as selectors from "#app/selectors/index.ts";
import type { RecentNode } from "#app/selectors/ln.ts";
import { useSelector } from "#app/store/react.ts";

type SearchedNode = RecentNode & { searched: string };

/** The lower-case texts of all nodes, prepared once: each typed letter searches tens of thousands of them. */
const searchable = (nodes: readonly RecentNode[]): SearchedNode[] =>
  nodes.map(({ alias, pubKey }) => ({ alias, pubKey, searched: `${alias}\n${pubKey}`.toLowerCase() }));

export const useSearchForNodesModal = () => {
  const graph = useSelector(selectors.lnDescribeGraph);
  const [node, setNode] = useState("");
  const isSearching = node !== "";
  // prepared only when the user searches
  const nodes = useMemo(
    () => (isSearching && "nodeList" in graph ? searchable(graph.nodeList) : []),
    [graph, isSearching],
  );
  const searchResults = useMemo(() => {
    const text = node.toLowerCase();
    return text ? nodes.filter(({ searched }) => searched.includes(text)) : [];
  }, [nodes, node]);
  return { node, setNode, searchResults, intl: useIntl() };
};
