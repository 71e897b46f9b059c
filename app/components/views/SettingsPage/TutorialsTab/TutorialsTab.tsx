/*
 * Shows either the open tutorial or the list of tutorial cards, depending on currentTutorial from
 * useTutorialsTab. Progress comes from progressOf in both cases, so a card and its opened tutorial
 * start from the same position.
 */
import { Subtitle } from "#app/components/shared/Subtitle/index.ts";
import { T } from "#app/i18n/T.tsx";
import { TutorialOverview, TutorialPage, tutorialList, tutorials } from "./helpers/index.ts";
import { useTutorialsTab } from "./hooks.ts";
import styles from "./TutorialsTab.module.css";

export const TutorialsTab = () => {
  const { currentTutorial, lastTutorial, viewTutorialHandler, goBackHistory, progressOf } = useTutorialsTab();
  return (
    <div className={styles.container}>
      {currentTutorial ? (
        <TutorialPage
          name={currentTutorial}
          tutorials={tutorials}
          goBackHistory={goBackHistory}
          {...progressOf(currentTutorial)}
        />
      ) : (
        <>
          <Subtitle className={styles.subtitle} title={<T id="tutorials.learnAboutTavrel" m="Learn about tavrel" />} />
          {tutorialList.map((name) => {
            const { visitedTabs, activeTabIndex } = progressOf(name);
            const card = { name, tutorials, visitedTabs, activeTabIndex, viewTutorialHandler };
            // The card matching lastTutorial takes the focus, which lets keyboard users continue
            // from there when the list appears.
            return <TutorialOverview key={name} {...card} autoFocus={name === lastTutorial} />;
          })}
        </>
      )}
    </div>
  );
};
