/** Components that are loaded after the first render. Until then nothing is shown in their place. */
import { type ComponentType, useEffect, useState } from "react";

/** The window appears once the page has loaded, so nothing more is loaded before that. */
export const firstPaint = () =>
  new Promise<unknown>((show) => {
    const wait = () => requestAnimationFrame(() => requestIdleCallback(show));
    if (document.readyState === "complete") wait();
    else window.addEventListener("load", wait, { once: true });
  });

const parts: (() => Promise<void>)[] = [];

/** Creates a component that is loaded after the first render, or as soon as it is needed. */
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

/** Loads all lazy components, so that none causes a delay later. */
export const preloadComponents = () => Promise.all(parts.map((load) => load()));
