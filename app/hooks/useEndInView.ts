import { type RefObject, useLayoutEffect, useState } from "react";

/** The window height for which `reservePx` is meant. A taller window shows more rows, so its distance is larger. */
const USUAL_HEIGHT = 765;

/** Whether the end of a scroll area is less than `reservePx` below the view. Call `onScroll` at its scroll events. */
export const useEndInView = (scroller: RefObject<HTMLElement | null>, reservePx: number) => {
  const [isEndInView, setEndInView] = useState(false);
  const measure = () => {
    const element = scroller.current;
    if (!element) return;
    const nearness = reservePx + Math.max(0, window.innerHeight - USUAL_HEIGHT);
    setEndInView(element.scrollHeight - element.scrollTop - element.clientHeight < nearness);
  };
  // after every render, since the list may have become shorter or longer
  useLayoutEffect(measure);
  return { isEndInView, onScroll: measure };
};
