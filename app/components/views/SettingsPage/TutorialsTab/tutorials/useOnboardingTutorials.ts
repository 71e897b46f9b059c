import { useState } from "react";
import { setVisitedTutorialTabs } from "#app/actions/DaemonActions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import type { TutorialName } from "./tutorials.tsx";

/** What one tutorial's components want to know, and tell. */
export type TutorialProgress = {
  /** The slides that were seen: kept for good, and the same on every screen. */
  visitedTabs?: readonly number[];
  setVisitedTabs: (visitedTabs: number[]) => void;
  /** Where its reader stands; absent before it was opened. Kept while the screen shows. */
  activeTabIndex?: number;
  setActiveTabIndex: (index: number) => void;
};

export const useOnboardingTutorials = () => {
  const dispatch = useDispatch();
  const visited = useSelector(selectors.visitedTutorialTabs);
  const [active, setActive] = useState<Partial<Record<TutorialName, number>>>({});
  return {
    progressOf: (name: TutorialName): TutorialProgress => ({
      visitedTabs: visited?.[name],
      setVisitedTabs: (visitedTabs) => dispatch(setVisitedTutorialTabs({ ...visited, [name]: visitedTabs })),
      activeTabIndex: active[name],
      setActiveTabIndex: (index) => setActive({ ...active, [name]: index }),
    }),
  };
};
