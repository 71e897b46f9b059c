import { useVirtualizer } from "@tanstack/react-virtual";
import type { RefObject } from "react";

/** Additional rows above and below, so that fast scrolling shows no gap. */
const OVERSCAN = 10;

/** Up to this number all rows are rendered. */
const SHORT = 50;

type List = {
  count: number;
  /** In pixels, the same for all rows. */
  rowHeight: number;
  scroller: RefObject<HTMLElement | null>;
};

/** Virtual scrolling: which rows of a long list are rendered, and the space for the others above and below. */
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
