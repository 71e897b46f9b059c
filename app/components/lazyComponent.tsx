/** Components that are loaded after the first render. Until then nothing is shown in their place. */
import { type ComponentType, useEffect, useState } from "react";

/**
 * Nothing more is loaded before the first screen is visible. The window appears later than the page has loaded, so an
 * animation frame or an idle moment doesn't tell.
 */
export const firstPaint = () =>
  new Promise<unknown>((show) => {
    const observer = new PerformanceObserver(() => {
      observer.disconnect();
      requestIdleCallback(show);
    });
    observer.observe({ type: "paint", buffered: true });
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
