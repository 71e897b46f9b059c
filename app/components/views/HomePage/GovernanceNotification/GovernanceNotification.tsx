/*
 * Shows one link for each kind of vote that is still open, with its count. The hook supplies the
 * counts and the navigation, and this component only decides what is drawn. A kind with a count of
 * zero gets no link.
 */
import { Link } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./GovernanceNotification.module.css";
import { useGovernanceNotification } from "./useGovernanceNotification.ts";

/** Links to the open votes of this wallet; empty when there are none. */
export const GovernanceNotification = () => {
  // canVote is false for a hardware wallet, and then the counts don't matter.
  const {
    canVote,
    newNotYetVotedAgendasCount,
    newNotYetVotedActiveProposalsCount,
    newNotYetVotedTSpendCount,
    goToConsensusChanges,
    goToActiveProposals,
    goToTreasurySpending,
  } = useGovernanceNotification();
  // keeps its place in the layout
  if (!canVote) return <div />;
  // With all counts at zero, this wrapper is still drawn without links. The messages choose their
  // wording by plural form: a count of 1 gives "1 active tspend", a count of 2 gives "2 new active
  // tspends".
  return (
    <div className={styles.notification}>
      {newNotYetVotedAgendasCount > 0 && (
        <Link className={styles.votes} onClick={goToConsensusChanges}>
          <T
            id="home.newNotYetVotedAgendasCount"
            m="{count, plural, one {1 new consensus agenda} other {# new consensus agendas}}"
            values={{ count: newNotYetVotedAgendasCount }}
          />
        </Link>
      )}
      {newNotYetVotedActiveProposalsCount > 0 && (
        <Link className={styles.votes} onClick={goToActiveProposals}>
          <T
            id="home.newNotYetVotedActiveProposalsCount"
            m="{count, plural, one {1 active proposal} other {# new active proposals}}"
            values={{ count: newNotYetVotedActiveProposalsCount }}
          />
        </Link>
      )}
      {newNotYetVotedTSpendCount > 0 && (
        <Link className={styles.votes} onClick={goToTreasurySpending}>
          <T
            id="home.newNotYetVotedTSpendCount"
            m="{count, plural, one {1 active tspend} other {# new active tspends}}"
            values={{ count: newNotYetVotedTSpendCount }}
          />
        </Link>
      )}
    </div>
  );
};
