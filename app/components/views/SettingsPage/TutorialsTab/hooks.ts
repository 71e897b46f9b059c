import { useState } from "react";
import { type TutorialName, useOnboardingTutorials } from "./helpers/index.ts";

/** Which tutorial is open on the tab; the place in the application stays the same. */
export const useTutorialsTab = () => {
  const [currentTutorial, viewTutorialHandler] = useState<TutorialName>();
  const [lastTutorial, setLastTutorial] = useState<TutorialName>();
  return {
    ...useOnboardingTutorials(),
    currentTutorial,
    viewTutorialHandler,
    /** Its reader comes back to its card. */
    lastTutorial,
    goBackHistory: () => {
      setLastTutorial(currentTutorial);
      viewTutorialHandler(undefined);
    },
  };
};
