import { useVirtualizer } from "@tanstack/react-virtual";
import { range } from "es-toolkit";
import { Fragment, type ReactNode, useLayoutEffect, useRef, useState } from "react";

type Props = {
  count: number;
  /** Returns the key of a row. */
  keyOf: (index: number) => string;
  /** In pixels; the same for all rows. */
  rowHeight: number;
  row: (index: number) => ReactNode;
};

/** Up to this number, rendering all rows is faster than tracking which ones are visible. */
const SHORT = 50;

/** A list of any length, of which only the visible rows are rendered. */
export const VisibleRows = (props: Props) => {
  const { count, keyOf, row } = props;
  if (count > SHORT) return <LongList {...props} />;
  return range(count).map((index) => <Fragment key={keyOf(index)}>{row(index)}</Fragment>);
};

/**
 * The number of rows in a block: positions are calculated for whole blocks, because they are recalculated whenever the
 * list changes.
 */
const BLOCK = 10;

const scrolls = (element: Element) => /auto|scroll/.test(getComputedStyle(element).overflowY);

/** Renders the rows that are visible in the surrounding scroll area, and some more. */
const LongList = ({ count, keyOf, rowHeight, row }: Props) => {
  const list = useRef<HTMLDivElement>(null);
  const [scroller, setScroller] = useState<Element | null>(null);
  const [scrollMargin, setScrollMargin] = useState(0);

  // Measures only when the parent has rendered, which passes a new `row`: the content above the list may have changed.
  // Scrolling only renders this component, and measuring then would be slow.
  // biome-ignore lint/correctness/useExhaustiveDependencies: as above
  useLayoutEffect(() => {
    let around = list.current?.parentElement;
    while (around && !scrolls(around)) around = around.parentElement;
    if (!around || !list.current) return;
    const above = list.current.getBoundingClientRect().top - around.getBoundingClientRect().top;
    setScroller(around);
    setScrollMargin(Math.round(above + around.scrollTop));
  }, [row]);

  const blocks = useVirtualizer({
    count: Math.ceil(count / BLOCK),
    getScrollElement: () => scroller,
    estimateSize: () => BLOCK * rowHeight,
    scrollMargin,
    overscan: 1,
  });
  return (
    <div ref={list} style={{ position: "relative", height: count * rowHeight }}>
      {blocks.getVirtualItems().map(({ index: block, start }) => (
        <div
          key={block}
          style={{ position: "absolute", insetInline: 0, transform: `translateY(${start - scrollMargin}px)` }}
        >
          {range(block * BLOCK, Math.min((block + 1) * BLOCK, count)).map((index) => (
            // memoised, so that adding or removing a row does not render the others
            <div key={keyOf(index)} style={{ height: rowHeight, contain: "size layout style" }}>
              {row(index)}
            </div>
          ))}
        </div>
      ))}
    </div>
  );
};
