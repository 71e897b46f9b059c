import { useLayoutEffect, useRef } from "react";

const NEAR_END_PX = 300;

/** Loads more until a list fills its container, and then whenever the user scrolls near its end. */
export const useInfiniteScroll = (loadMore?: () => void) => {
  const scroller = useRef<HTMLDivElement>(null);
  const remaining = () => {
    const element = scroller.current;
    return element ? element.scrollHeight - element.scrollTop - element.clientHeight : Number.POSITIVE_INFINITY;
  };
  // after every render, because the list's length may have changed
  useLayoutEffect(() => {
    const element = scroller.current;
    if (element && element.scrollHeight <= element.clientHeight) loadMore?.();
  });
  return { scroller, onScroll: () => void (remaining() < NEAR_END_PX && loadMore?.()) };
};
