import type { MouseEvent } from "react";
import { Subtitle } from "#app/components/shared/index.ts";
import {
  type TutorialName,
  TutorialOverview,
  tutorialList,
  tutorials,
} from "#app/components/views/SettingsPage/TutorialsTab/helpers/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./LoadingPage.module.css";

/** After a double click on a wallet, the second click would open the tutorial that has appeared in the same place. */
const ignoreSecondClick = (event: MouseEvent) => {
  if (event.detail > 1) event.stopPropagation();
};

/** Shows tips while the application is loading. */
export const LoadingPage = ({
  onShowOnboardingTutorial,
}: {
  onShowOnboardingTutorial: (name: TutorialName) => void;
}) => (
  <div className={styles.container}>
    <Subtitle
      className={styles.subtitle}
      title={<T id="getstarted.loadingpage.learnAboutTavrel" m="Learn about tavrel" />}
    />
    <div className={styles.cards} onClickCapture={ignoreSecondClick}>
      {tutorialList.map((name) => (
        <TutorialOverview
          key={name}
          name={name}
          tutorials={tutorials}
          viewTutorialHandler={onShowOnboardingTutorial}
          showProgressBar={false}
        />
      ))}
    </div>
  </div>
);
