import { useState } from "react";
import { useDaemonStartup } from "#app/hooks/index.ts";
import { LAST_STEP, Page } from "./Page.tsx";

/**
 * The introduction to the coin, the wallet, staking and safety: part of the first run, and available later at any time.
 */
export const Tutorial = ({ onSendBack }: { /** Closes what was opened later. */ onSendBack?: () => void }) => {
  const [tutorialStep, onGoToStep] = useState(0);
  const { finishTutorial } = useDaemonStartup([]);
  return (
    <Page
      tutorialStep={tutorialStep}
      onNextTutorialStep={() => onGoToStep(Math.min(tutorialStep + 1, LAST_STEP))}
      onGoToStep={onGoToStep}
      finishTutorial={onSendBack ?? finishTutorial}
    />
  );
};
