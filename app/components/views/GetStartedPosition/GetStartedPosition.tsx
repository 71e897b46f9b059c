/*
 * Renders nothing: after render, an effect looks at four startup flags in a fixed order and calls
 * the handler of the first one set. If showPrivacy and showTutorial are both true, the privacy
 * question wins.
 */
import { useEffect } from "react";
import { useDaemonStartup } from "#app/hooks/index.ts";

/** Redirects to the first open question of the first run, and afterwards to the start page. */
export const GetStartedPosition = () => {
  const { setLanguage, showPrivacy, showSpvChoice, showTutorial, ...show } = useDaemonStartup([
    "setLanguage",
    "showPrivacy",
    "showSpvChoice",
    "showTutorial",
  ]);
  const { onShowLanguage, onShowPrivacy, onShowSpvChoice, onShowTutorial, onShowGetStarted } = show;
  // Runs again when a flag changes, so the next open question follows by itself.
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
