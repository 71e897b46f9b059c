import { type RefObject, useLayoutEffect, useState } from "react";

/** How near the end of a list has to be, in pixels: a taller window shows more rows, and needs more of them in reserve. */
const nearness = () => 250 + Math.max(0, window.innerHeight - 765);

/** Whether the end of what scrolls is in view, or soon will be. `look` is for its scroll events. */
export const useEndInView = (scroller: RefObject<HTMLElement | null>) => {
  const [isEndInView, setEndInView] = useState(false);
  const look = () => {
    const element = scroller.current;
    if (element) setEndInView(element.scrollHeight - element.scrollTop - element.clientHeight < nearness());
  };
  // also a list that became shorter or longer
  useLayoutEffect(look);
  return { isEndInView, look };
};
