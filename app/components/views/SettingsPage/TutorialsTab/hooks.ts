import { useState } from "react";
import { type TutorialName, useOnboardingTutorials } from "./helpers/index.ts";

/** The tutorial that is open on the tab, which does not change the route. */
export const useTutorialsTab = () => {
  const [currentTutorial, viewTutorialHandler] = useState<TutorialName>();
  const [lastTutorial, setLastTutorial] = useState<TutorialName>();
  return {
    ...useOnboardingTutorials(),
    currentTutorial,
    viewTutorialHandler,
    /** After closing, the focus returns to the tutorial's card. */
    lastTutorial,
    goBackHistory: () => {
      setLastTutorial(currentTutorial);
      viewTutorialHandler(undefined);
    },
  };
};
