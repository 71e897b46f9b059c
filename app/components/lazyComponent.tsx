/** Parts of the page that its first picture does without. Nothing stands in their place until they are there. */
import { type ComponentType, useEffect, useState } from "react";

/** The window shows once the page has loaded: what is fetched before that makes it wait. */
export const firstPaint = () =>
  new Promise<unknown>((show) => {
    const wait = () => requestAnimationFrame(() => requestIdleCallback(show));
    if (document.readyState === "complete") wait();
    else window.addEventListener("load", wait, { once: true });
  });

const parts: (() => Promise<void>)[] = [];

/** A component from a module of its own, which is fetched after the first picture, or as soon as it is drawn. */
export const lazyComponent = <Props extends object>(
  fetch: () => Promise<ComponentType<Props>>,
): ComponentType<Props> => {
  let Part: ComponentType<Props> | undefined;
  const load = async () => {
    Part ??= await fetch();
  };
  parts.push(load);
  return (props) => {
    const [, redraw] = useState(false);
    useEffect(() => {
      if (Part) return;
      load().then(
        () => redraw(true),
        (error) =>
          redraw(() => {
            throw error;
          }),
      );
    }, []);
    return Part ? <Part {...props} /> : null;
  };
};

/** Fetches them all, so that none has to be waited for. */
export const preloadComponents = () => Promise.all(parts.map((load) => load()));
