/*
 * Holds back the creation of a wallet until the user has gone through the slides on the risks. The
 * same progress object decides whether the button is enabled and drives the slides, so the two
 * can't disagree.
 */
import { KeyBlueButton } from "#app/components/buttons/index.ts";
import { Subtitle } from "#app/components/shared/index.ts";
import {
  PagedTutorial,
  tutorials,
  useOnboardingTutorials,
} from "#app/components/views/SettingsPage/TutorialsTab/helpers/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Column } from "../../Frame/Frame.tsx";
import styles from "./CreationWarning.module.css";

const { slides } = tutorials.ln;

/** Can be accepted once every slide was seen, here or in the tutorials. */
export const CreationWarning = ({ onAcceptCreationWarning }: { onAcceptCreationWarning: () => void }) => {
  const progress = useOnboardingTutorials().progressOf("ln");
  // Compares positions, not counts: with six slides, visits to 0, 1, 2, 4 and 5 leave the button
  // disabled because 3 is missing. The order of visits doesn't matter, and without recorded visits
  // nothing counts as read.
  const isRead = slides.every((_slide, index) => progress.visitedTabs?.includes(index));
  return (
    <Column>
      <Subtitle title={<T id="ln.creationWarning.title" m="Before You continue..." />} className={styles.header}>
        <KeyBlueButton disabled={!isRead} onClick={onAcceptCreationWarning}>
          <T id="ln.createWalletWarning.okBtn" m="I understand and accept the risks" />
        </KeyBlueButton>
      </Subtitle>
      <div>
        <T
          id="ln.creationWarning.desc"
          m="Please understand that Lightning Network is still a work in progress and should be used with caution. In particular:"
        />
      </div>
      <PagedTutorial slides={slides} {...progress} />
    </Column>
  );
};
