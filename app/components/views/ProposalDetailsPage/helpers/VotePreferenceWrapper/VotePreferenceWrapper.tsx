/*
 * Switches between the vote options and a progress message while a vote is being sent. The hook is
 * called here, above that switch, so its state doesn't depend on VotePreference, which is
 * unmounted during sending. Apart from isVoting, what it returns goes straight on as props.
 */
import { PebbitBounceXs } from "#app/components/indicators/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { Proposal } from "#app/reducers/governance.ts";
import { useVotePreference } from "./useVotePreference.ts";
import { VotePreference } from "./VotePreference/VotePreference.tsx";
import styles from "./VotePreferenceWrapper.module.css";

type Props = { proposal: Proposal; votingComplete?: boolean };

/** The wallet's choice, or a loading indicator while it is being sent. */
export const VotePreferenceWrapper = ({ proposal, votingComplete }: Props) => {
  const { isVoting, ...preference } = useVotePreference(proposal);
  return isVoting ? (
    <div className={styles.pebbitWrapper} role="status">
      <PebbitBounceXs />
      <T id="proposalDetails.votingInfo.updatingVoteChoice" m="Updating vote choice" />
      ...
    </div>
  ) : (
    <VotePreference proposal={proposal} votingComplete={votingComplete} {...preference} />
  );
};
