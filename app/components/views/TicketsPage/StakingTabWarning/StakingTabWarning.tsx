/*
 * Shows the slides about tickets below a button that accepts the risks. The hook supplies the
 * slides and the user's progress, and `hasSeenAll` is worked out from that same progress, so the
 * button unlocks when the last unseen slide is recorded as visited. What acceptance leads to is
 * left to the parent's callback.
 */
import { KeyBlueButton } from "#app/components/buttons/index.ts";
import { Subtitle } from "#app/components/shared/index.ts";
import { PagedTutorial } from "#app/components/views/SettingsPage/TutorialsTab/helpers/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./StakingTabWarning.module.css";
import { useStakingTabWarning } from "./useStakingTabWarning.ts";

/** The warning before the first ticket purchase. It can be accepted once every slide was seen. */
export const StakingTabWarning = ({ onAcceptCreationWarning }: { onAcceptCreationWarning: () => void }) => {
  const { slides, progress, hasSeenAll } = useStakingTabWarning();
  // `slides` follows the spread, so it wins over a property of that name in `progress`.
  return (
    <div className={styles.container}>
      <Subtitle title={<T id="stakingTabWarning.title" m="Before You continue..." />} className={styles.header}>
        <KeyBlueButton disabled={!hasSeenAll} onClick={onAcceptCreationWarning}>
          <T id="stakingTabWarning.okBtn" m="I understand and accept the risks" />
        </KeyBlueButton>
      </Subtitle>
      <p className={styles.desc}>
        <T id="stakingTabWarning.desc" m="Please take a look at the basics of tickets/staking:" />
      </p>
      <PagedTutorial {...progress} slides={slides} />
    </div>
  );
};
