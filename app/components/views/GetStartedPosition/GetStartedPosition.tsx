import { useEffect } from "react";
import { useDaemonStartup } from "#app/hooks/index.ts";

/** Leads to the first choice of the first run that is still open, and after them to the start. */
export const GetStartedPosition = () => {
  const { setLanguage, showPrivacy, showSpvChoice, showTutorial, ...show } = useDaemonStartup([
    "setLanguage",
    "showPrivacy",
    "showSpvChoice",
    "showTutorial",
  ]);
  const { onShowLanguage, onShowPrivacy, onShowSpvChoice, onShowTutorial, onShowGetStarted } = show;
  useEffect(() => {
    if (setLanguage) onShowLanguage();
    else if (showPrivacy) onShowPrivacy();
    else if (showSpvChoice) onShowSpvChoice();
    else if (showTutorial) onShowTutorial();
    else onShowGetStarted();
  }, [
    setLanguage,
    showPrivacy,
    showSpvChoice,
    showTutorial,
    onShowLanguage,
    onShowPrivacy,
    onShowSpvChoice,
    onShowTutorial,
    onShowGetStarted,
  ]);
  return null;
};
