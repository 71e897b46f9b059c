import { useVirtualizer } from "@tanstack/react-virtual";
import { type ReactNode, useLayoutEffect, useRef, useState } from "react";

type Props = {
  count: number;
  /** What tells one row from another. */
  keyOf: (index: number) => string;
  /** In pixels; the same for all. */
  rowHeight: number;
  row: (index: number) => ReactNode;
};

const scrolls = (element: Element) => /auto|scroll/.test(getComputedStyle(element).overflowY);

/** Draws the rows that can be seen in whatever scrolls around them, and some beyond. */
export const VisibleRows = ({ count, keyOf, rowHeight, row }: Props) => {
  const list = useRef<HTMLDivElement>(null);
  const [scroller, setScroller] = useState<Element | null>(null);
  const [scrollMargin, setScrollMargin] = useState(0);

  // What stands above the list may change whenever its owner is drawn, which is when `row` is another function.
  // Scrolling draws only this component: it must not measure.
  // biome-ignore lint/correctness/useExhaustiveDependencies: as above
  useLayoutEffect(() => {
    let around = list.current?.parentElement;
    while (around && !scrolls(around)) around = around.parentElement;
    if (!around || !list.current) return;
    const above = list.current.getBoundingClientRect().top - around.getBoundingClientRect().top;
    setScroller(around);
    setScrollMargin(Math.round(above + around.scrollTop));
  }, [row]);

  const rows = useVirtualizer({
    count,
    getItemKey: keyOf,
    getScrollElement: () => scroller,
    estimateSize: () => rowHeight,
    scrollMargin,
    overscan: 10,
  });
  return (
    <div ref={list} style={{ position: "relative", height: rows.getTotalSize() }}>
      {rows.getVirtualItems().map(({ key, index, start }) => (
        <div
          key={key}
          style={{
            position: "absolute",
            insetInline: 0,
            height: rowHeight,
            transform: `translateY(${start - scrollMargin}px)`,
            // a row that comes or goes concerns no other one
            contain: "size layout style",
          }}
        >
          {row(index)}
        </div>
      ))}
    </div>
  );
};
