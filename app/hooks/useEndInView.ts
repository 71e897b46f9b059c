import { type RefObject, useLayoutEffect, useState } from "react";

/** In a window of this height a list has its usual reserve; a taller one shows more rows, and needs more of them. */
const USUAL_HEIGHT = 765;

/** Whether the end of what scrolls is in view, or no more than so many pixels away. `look` is for its scroll events. */
export const useEndInView = (scroller: RefObject<HTMLElement | null>, reservePx: number) => {
  const [isEndInView, setEndInView] = useState(false);
  const look = () => {
    const element = scroller.current;
    if (!element) return;
    const nearness = reservePx + Math.max(0, window.innerHeight - USUAL_HEIGHT);
    setEndInView(element.scrollHeight - element.scrollTop - element.clientHeight < nearness);
  };
  // also a list that became shorter or longer
  useLayoutEffect(look);
  return { isEndInView, look };
};
