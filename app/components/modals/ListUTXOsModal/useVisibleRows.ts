import { useVirtualizer } from "@tanstack/react-virtual";
import type { RefObject } from "react";

/** Rows beyond either edge, so that a quick scroll meets no gap. */
const OVERSCAN = 10;

/** Up to here all are drawn. */
const SHORT = 50;

type List = {
  count: number;
  /** In pixels, the same for all. */
  rowHeight: number;
  scroller: RefObject<HTMLElement | null>;
};

/** Which rows of a long list need to be drawn, and the room that the others take above and below them. */
export const useVisibleRows = ({ count, rowHeight, scroller }: List) => {
  const virtualizer = useVirtualizer({
    count,
    getScrollElement: () => scroller.current,
    estimateSize: () => rowHeight,
    overscan: OVERSCAN,
  });
  if (count <= SHORT) return { first: 0, end: count, above: 0, below: 0 };
  const rows = virtualizer.getVirtualItems();
  const first = rows[0]?.index ?? 0;
  const end = (rows.at(-1)?.index ?? -1) + 1;
  return { first, end, above: first * rowHeight, below: (count - end) * rowHeight };
};
