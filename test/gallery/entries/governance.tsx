/*
 * Shows proposals, a proposal's text, agendas and the vote selector with made-up data. A builder
 * supplies a complete proposal for a vote status and Card wraps it for the list, while Choice
 * keeps its own selection so that the selector can be operated.
 */
import { useState } from "react";
import { CardWrapper } from "#app/components/buttons/index.ts";
import { AgendaCard } from "#app/components/views/AgendaDetailsPage/helpers/AgendaCard/AgendaCard.tsx";
import { VoteChoice } from "#app/components/views/GovernancePage/VoteChoice/VoteChoice.tsx";
import { ProposalBody } from "#app/components/views/ProposalDetailsPage/helpers/ProposalBody/ProposalBody.tsx";
import { ProposalCard } from "#app/components/views/ProposalDetailsPage/helpers/ProposalCard/ProposalCard.tsx";
import { PROPOSAL_STATUS_ABANDONED, PROPOSAL_STATUS_PUBLIC } from "#app/constants/governance.ts";
import { dateToLocal } from "#app/helpers/dateFormat.ts";
import type { Proposal } from "#app/reducers/governance.ts";
import { PROPOSAL_TEXTS } from "#simnet/services/proposalTexts.ts";
import { Sample } from "#test/gallery/Sample.tsx";

/**
 * Seconds, not milliseconds, taken once at load so that the proposals share one reference time.
 */
const now = Date.now() / 1000;

/**
 * The changes are spread last and so win over the defaults. The defaults fit together: 1204 no and
 * 3120 yes make 4324 votes, below the quorum of 8192. Submission lies 25 hours back (90,000 s) and
 * the end about 4.6 days ahead (400,000 s). The token begins with the vote status, so proposals of
 * different status get different tokens.
 */
const proposal = (voteStatus: number, changes: Partial<Proposal> = {}): Proposal => ({
  token: `${voteStatus}c2f91ab77`,
  name: "A lighthouse for the harbour of Staking",
  username: "ottavia",
  version: 2,
  timestamp: now - 90_000,
  status: PROPOSAL_STATUS_PUBLIC,
  proposalStatus: PROPOSAL_STATUS_PUBLIC,
  voteStatus,
  voteCounts: { no: 1204, yes: 3120 },
  totalVotes: 4324,
  quorumMinimumVotes: 8192,
  endTimestamp: now + 400_000,
  blocksLeft: 1333,
  ...changes,
});

/**
 * Inside this component the name proposal means the prop and hides the builder function above.
 */
const Card = ({ proposal }: { proposal: Proposal }) => (
  <CardWrapper onClick={() => {}}>
    <ProposalCard
      proposal={proposal}
      tsDate={dateToLocal}
      isTestnet
      isDarkTheme={false}
      isVoteActiveOrFinished={proposal.voteStatus === 3}
      isCardClickable
    />
  </CardWrapper>
);

/**
 * Each instance has its own state, so changing one selector leaves the other alone. The initial
 * "yes" must be among the option values, which double as labels.
 */
const Choice = ({ disabled }: { disabled?: boolean }) => {
  const [selected, setSelected] = useState("yes");
  const options = ["yes", "no", "abstain"].map((value) => ({ value, label: value }));
  return <VoteChoice title="Voting for:" {...{ options, selected, setSelected, disabled }} />;
};

const agenda = { name: "maxtreasuryspend", description: "Change what the treasury may spend", choices: [] };

export const title = "Governance";

/**
 * The abandoned proposal overrides proposalStatus alone, so its status field stays public. If the
 * list of texts is empty, the body falls back to an empty string instead of failing.
 */
export default () => (
  <>
    <Sample title="Proposals in a list" wide stacked>
      {[1, 2, 3, 5, 6].map((status) => (
        <Card key={status} proposal={proposal(status)} />
      ))}
      <Card proposal={proposal(1, { proposalStatus: PROPOSAL_STATUS_ABANDONED })} />
    </Sample>
    <Sample title="A proposal's text" wide stacked>
      <ProposalBody body={PROPOSAL_TEXTS[0]?.text ?? ""} />
    </Sample>
    <Sample title="Agendas" wide stacked>
      <AgendaCard agenda={{ ...agenda, isCurrent: true, finished: false, passed: false }} selectedChoice="abstain" />
      <AgendaCard agenda={{ ...agenda, isCurrent: false, finished: true, passed: true }} selectedChoice="yes" />
    </Sample>
    <Sample title="VoteChoice" stacked>
      <Choice />
      <Choice disabled />
    </Sample>
  </>
);
