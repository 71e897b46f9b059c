/*
 * Looks up the progress of the current tutorial with progressOf and spreads the result into the
 * shared TutorialPage, so whatever it returns becomes props. The props written after the spread
 * win over those of the same name in it.
 */
import {
  type TutorialName,
  TutorialPage,
  tutorials,
  useOnboardingTutorials,
} from "#app/components/views/SettingsPage/TutorialsTab/helpers/index.ts";
import styles from "./OnboardingTutorialPage.module.css";

type Props = { currentTutorial: TutorialName; goBackHistory: () => void };

/** One of the illustrated tutorials, shown while the start continues in the background. */
export const OnboardingTutorialPage = ({ currentTutorial, goBackHistory }: Props) => (
  <div className={styles.container}>
    <TutorialPage
      {...useOnboardingTutorials().progressOf(currentTutorial)}
      name={currentTutorial}
      tutorials={tutorials}
      goBackHistory={goBackHistory}
      pagedTutorialClassname={styles.pagedTutorial}
      tabContentWrapperClassName={styles.tabContentWrapper}
    />
  </div>
);
