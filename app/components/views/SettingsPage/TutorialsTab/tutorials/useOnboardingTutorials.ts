import { useState } from "react";
import { setVisitedTutorialTabs } from "#app/actions/DaemonActions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import type { TutorialName } from "./tutorials.tsx";

/** One tutorial's progress, and the functions that change it. */
export type TutorialProgress = {
  /** The slides already seen: stored permanently, and shared by all screens. */
  visitedTabs?: readonly number[];
  setVisitedTabs: (visitedTabs: number[]) => void;
  /** The current slide; undefined before the tutorial was opened. Kept while the screen is mounted. */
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
