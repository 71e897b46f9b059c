/*
 * Shows one step of the tutorial: a looping video beside its text, and a toolbar to leave, jump or
 * go on. It holds no state, since the step number comes from the parent and the controls only call
 * back.
 */
import { InvisibleButton, KeyBlueButton } from "#app/components/buttons/index.ts";
import { StepIndicator } from "#app/components/indicators/index.ts";
import Documentation from "#app/components/shared/Documentation/index.ts";
import { T } from "#app/i18n/T.tsx";
import { onboard01, onboard02, onboard03, onboard04 } from "#app/style/videos/index.ts";
import styles from "./Page.module.css";

/**
 * The position in this list is the step number, counted from 0. The list of videos must keep the
 * same order and length: step 2 shows GetStartedTutorialPage03 beside onboard03.
 */
const docByStep = [
  "GetStartedTutorialPage01",
  "GetStartedTutorialPage02",
  "GetStartedTutorialPage03",
  "GetStartedTutorialPage04",
];
const videosByStep = [onboard01, onboard02, onboard03, onboard04];
/**
 * Four texts give 3. The parent also caps its step at this value.
 */
export const LAST_STEP = docByStep.length - 1;

type Props = {
  tutorialStep: number;
  onNextTutorialStep: () => void;
  onGoToStep: (step: number) => void;
  finishTutorial: () => void;
};

export const Page = ({ tutorialStep, onNextTutorialStep, onGoToStep, finishTutorial }: Props) => {
  // On the last step both outer buttons call finishTutorial, so Next does not ask for a step 4.
  const isLast = tutorialStep === LAST_STEP;
  // The key remounts the video and the text when the step changes, so nothing of the previous step
  // carries over.
  return (
    <div className={styles.tutorial}>
      <div className={styles.side}>
        <video key={tutorialStep} src={videosByStep[tutorialStep]} width="100%" autoPlay loop muted aria-hidden />
      </div>
      <div className={styles.main}>
        <Documentation key={tutorialStep} name={docByStep[tutorialStep] ?? ""} className={styles.mainText} />
        <div className={styles.mainToolbar}>
          <InvisibleButton className={styles.skipButton} onClick={finishTutorial}>
            {isLast ? <T id="tutorial.finishBtn" m="Finish" /> : <T id="tutorial.skipBtn" m="Skip" />}
          </InvisibleButton>
          <StepIndicator pageCount={docByStep.length} currentPageIndex={tutorialStep} onGotoPage={onGoToStep} />
          <KeyBlueButton onClick={isLast ? finishTutorial : onNextTutorialStep}>
            <T id="tutorial.nextBtn" m="Next" />
          </KeyBlueButton>
        </div>
      </div>
    </div>
  );
};
