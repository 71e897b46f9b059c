import {
  type TutorialName,
  TutorialPage,
  tutorials,
  useOnboardingTutorials,
} from "#app/components/views/SettingsPage/TutorialsTab/helpers/index.ts";
import styles from "./OnboardingTutorialPage.module.css";

type Props = { currentTutorial: TutorialName; goBackHistory: () => void };

/** One of the illustrated tutorials, while the start goes on underneath. */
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
