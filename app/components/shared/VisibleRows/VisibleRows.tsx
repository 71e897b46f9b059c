import { useVirtualizer } from "@tanstack/react-virtual";
import { range } from "es-toolkit";
import { Fragment, type ReactNode, useLayoutEffect, useRef, useState } from "react";

type Props = {
  count: number;
  /** What tells one row from another. */
  keyOf: (index: number) => string;
  /** In pixels; the same for all. */
  rowHeight: number;
  row: (index: number) => ReactNode;
};

/** Up to here it costs less to draw all rows than to follow which of them are in view. */
const SHORT = 50;

/** The rows of a list of any length: of a long one, those that can be seen. */
export const VisibleRows = (props: Props) => {
  const { count, keyOf, row } = props;
  if (count > SHORT) return <LongList {...props} />;
  return range(count).map((index) => <Fragment key={keyOf(index)}>{row(index)}</Fragment>);
};

/** Rows come and go in blocks of so many: where each block lies is reckoned anew whenever the list changes. */
const BLOCK = 10;

const scrolls = (element: Element) => /auto|scroll/.test(getComputedStyle(element).overflowY);

/** Draws the rows that can be seen in whatever scrolls around them, and some beyond. */
const LongList = ({ count, keyOf, rowHeight, row }: Props) => {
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
            // a row that comes or goes concerns no other one
            <div key={keyOf(index)} style={{ height: rowHeight, contain: "size layout style" }}>
              {row(index)}
            </div>
          ))}
        </div>
      ))}
    </div>
  );
};
