/*
 * Draws one subject of a treasury vote with its options and the button that casts the vote. The
 * choice is held in local state until the modal hands over a passphrase, and then subject, choice
 * and passphrase go to the parent's callback together. The card doesn't know whether it votes for
 * a key or for a transaction.
 */
import { type ReactNode, useState } from "react";
import { T } from "#app/i18n/T.tsx";
import { CastVoteModalButton } from "../CastVoteModalButton/CastVoteModalButton.tsx";
import { VoteChoice } from "../VoteChoice/VoteChoice.tsx";
import styles from "./TreasurySpendingTab.module.css";

/**
 * VoteChoice also uses each value as the name of a class in its stylesheet, so a new option needs
 * a class there.
 */
const policyOptions = [
  { value: "yes", label: <T id="treasurySpending.policyOptions.yes" m="yes" /> },
  { value: "no", label: <T id="treasurySpending.policyOptions.no" m="no" /> },
  { value: "abstain", label: <T id="treasurySpending.policyOptions.abstain" m="abstain" /> },
];

type Props = {
  /** A treasury key, or the hash of a treasury spend. */
  votingFor: string;
  /** The content above the options. */
  children: ReactNode;
  /** The wallet's stored policy. */
  initSelectedValue?: string;
  /**
   * Receives votingFor unchanged, so one function can serve all cards of a kind.
   */
  vote: (votingFor: string, policy: string, passphrase: string) => unknown;
  isLoading?: boolean;
};

export const PolicyCard = ({ votingFor, children, initSelectedValue, vote, isLoading }: Props) => {
  // The stored policy is read on the first render only, so later changes of the prop don't
  // overwrite what the user has picked.
  const [selected, setSelected] = useState(initSelectedValue);
  return (
    <div className={styles.cardWrapper}>
      <div className={styles.subject}>{children}</div>
      <VoteChoice
        title={
          selected ? (
            <T id="treasurySpending.votedFor" m="Voted for:" />
          ) : (
            <T id="treasurySpending.votingFor" m="Voting for:" />
          )
        }
        name={`${votingFor}-radioButtonGroup`}
        options={policyOptions}
        selected={selected}
        setSelected={setSelected}
        disabled={isLoading}
      >
        <CastVoteModalButton
          buttonLabel={<T id="treasurySpending.updatePreference" m="Update Preference" />}
          modalTitle={<T id="treasurySpending.updateVoteChoiceModal.title" m="Confirm Your Vote" />}
          newVoteChoice={selected}
          onSubmit={(passphrase) => vote(votingFor, selected ?? "", passphrase)}
          isLoading={isLoading}
        />
      </VoteChoice>
    </div>
  );
};
