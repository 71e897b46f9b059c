import { useLayoutEffect, useRef } from "react";

const NEAR_END_PX = 300;

/** Asks for more until a list fills its place, and then whenever one scrolls near its end. */
export const useInfiniteScroll = (loadMore?: () => void) => {
  const scroller = useRef<HTMLDivElement>(null);
  const remaining = () => {
    const element = scroller.current;
    return element ? element.scrollHeight - element.scrollTop - element.clientHeight : Number.POSITIVE_INFINITY;
  };
  // after every change: the list may have become longer or shorter
  useLayoutEffect(() => {
    const element = scroller.current;
    if (element && element.scrollHeight <= element.clientHeight) loadMore?.();
  });
  return { scroller, onScroll: () => void (remaining() < NEAR_END_PX && loadMore?.()) };
};
