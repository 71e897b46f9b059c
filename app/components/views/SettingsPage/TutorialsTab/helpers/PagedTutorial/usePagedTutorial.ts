import { useMountEffect } from "#app/hooks/index.ts";
import type { PagedTutorialProps } from "./PagedTutorial.tsx";

/**
 * The position in the slides. A slide counts as seen once the user has continued; the last one as soon as it is shown.
 */
export const usePagedTutorial = (props: PagedTutorialProps) => {
  const { slides, visitedTabs = [], setVisitedTabs, activeTabIndex = 0, setActiveTabIndex, onFinish } = props;
  const last = slides.length - 1;
  const markVisited = (...seen: number[]) => setVisitedTabs([...new Set([...visitedTabs, ...seen])]);

  useMountEffect(() => {
    if (last === 0) markVisited(0);
    else if (activeTabIndex === last) setActiveTabIndex(0);
  });

  const goTo = (index: number) => {
    if (onFinish && index > last) return onFinish();
    if (index < 0 || index > last) return;
    markVisited(activeTabIndex, ...(index === last ? [last] : []));
    setActiveTabIndex(index);
  };

  return {
    visitedTabs,
    activeTabIndex,
    previous: { isDisabled: activeTabIndex <= 0, onClick: () => goTo(activeTabIndex - 1) },
    next: { isDisabled: !onFinish && activeTabIndex >= last, onClick: () => goTo(activeTabIndex + 1) },
  };
};
