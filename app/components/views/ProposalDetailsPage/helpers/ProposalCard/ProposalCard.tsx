/*
 * Draws a proposal's summary: title, author, last update, version and status tag, and the progress
 * of the vote once it has begun. ProposalCard passes its own props on to Title, LinkedProposal and
 * VoteBar, so they all see the same flags. When the whole card is clickable, titles become plain
 * text instead of links. Paths to the web site are built from the same short token that the card
 * displays.
 */
import { CivaraLink } from "#app/components/shared/index.ts";
import { PROPOSAL_VOTING_ACTIVE } from "#app/constants/governance.ts";
import { classNames, StatusBar, StatusTag, Text, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { Proposal } from "#app/reducers/governance.ts";
import { Event, PROPOSAL_UPDATED_EVENT, VOTE_ENDED_EVENT, VOTE_ENDS_EVENT } from "../Event/Event.tsx";
import { Join } from "../Join/Join.tsx";
import styles from "./ProposalCard.module.css";
import { getProposalStatusTagProps, getStatusBarData } from "./proposalStatus.ts";

/** The beginning of the token, which identifies a proposal and its page on the web site. */
const shortTokenOf = ({ token }: Proposal): string => token.slice(0, 7);

/**
 * Encoding keeps the token within one path segment: "../../wallets" is cut to "../../w" and gives
 * "/record/..%2F..%2Fw", which can't climb out of /record/.
 */
export const proposalPathOf = (proposal: Proposal): string => `/record/${encodeURIComponent(shortTokenOf(proposal))}`;

/**
 * The time zone, network and theme come in as props, so the card itself reads nothing from the
 * store.
 */
export type ProposalCardProps = {
  proposal: Proposal;
  /** The request for proposals that this proposal answers, if it is known. */
  linkedProposal?: Proposal;
  /** Converts Unix seconds to a date in the time zone of the settings. */
  tsDate: (timestamp: number) => Date;
  isTestnet: boolean;
  isDarkTheme: boolean;
  /** Shows the vote counts. */
  isVoteActiveOrFinished: boolean;
  /** The whole card links to the proposal's details, so it contains no other links. */
  isCardClickable?: boolean;
  className?: string;
};

/** A proposal's title and status, above its details and in the lists. */
export const ProposalCard = (props: ProposalCardProps) => {
  const { proposal, linkedProposal, tsDate, isDarkTheme, isVoteActiveOrFinished, className } = props;
  const { username, timestamp, version, linkto, proposalStatus, voteStatus } = proposal;
  // Both statuses are needed: the proposal's own one decides whether the vote's status counts at
  // all, and linkto changes the wording for an answer to a request for proposals.
  const tag = getProposalStatusTagProps({ status: proposalStatus, linkto }, { status: voteStatus }, isDarkTheme);
  return (
    <div className={classNames(styles.overview, className)}>
      <div className={styles.row}>
        <div className={styles.overviewInfo}>
          <Title {...props} />
          <Join className={styles.subTitle}>
            <span>{username}</span>
            <Event eventType={PROPOSAL_UPDATED_EVENT} timestamp={timestamp} tsDate={tsDate} />
            <span>
              <T id="proposal.overview.version.label" m="version" /> {version}
            </span>
          </Join>
          {linkedProposal && <LinkedProposal {...props} linkedProposal={linkedProposal} />}
        </div>
        <div className={styles.status}>
          <StatusTag {...tag} />
          <span className={styles.token}>{shortTokenOf(proposal)}</span>
        </div>
      </div>
      {isVoteActiveOrFinished && <VoteBar {...props} />}
    </div>
  );
};

/**
 * A link inside a clickable card would nest one link in another, so there the name is bare text
 * without the tooltip that announces a link.
 */
const Title = ({ proposal, isTestnet, isCardClickable }: ProposalCardProps) =>
  isCardClickable ? (
    <span className={styles.titleText}>{proposal.name}</span>
  ) : (
    <Tooltip
      content={<T id="proposal.overview.title" m="See on Civara" />}
      placement="right"
      className={styles.title}
      contentClassName={styles.tooltipTitle}
    >
      <CivaraLink path={proposalPathOf(proposal)} isTestnet={isTestnet} className={styles.titleText}>
        {proposal.name}
      </CivaraLink>
    </Tooltip>
  );

const LinkedProposal = ({
  linkedProposal,
  isTestnet,
  isCardClickable,
}: ProposalCardProps & { linkedProposal: Proposal }) => {
  // The short token tells apart proposals of the same name, as in "Name (abc1234)".
  const name = `${linkedProposal.name} (${shortTokenOf(linkedProposal)})`;
  // Either a string or an element, since the translated sentence takes both as its value and may
  // place it anywhere.
  const shown = isCardClickable ? (
    name
  ) : (
    <CivaraLink key="link" path={proposalPathOf(linkedProposal)} isTestnet={isTestnet}>
      {name}
    </CivaraLink>
  );
  return (
    <div className={styles.proposedToRfp}>
      <T
        id="proposal.overview.proposedToRfp.label"
        m="Proposed for {linkedProposal}"
        values={{ linkedProposal: shown }}
      />
    </div>
  );
};

/** The votes so far, compared to the quorum. */
const VoteBar = ({ proposal, tsDate }: ProposalCardProps) => {
  // Totals that are not known yet count as 0, so the bar reads "0/0 votes" rather than
  // "undefined".
  const { voteStatus, voteCounts, totalVotes = 0, quorumMinimumVotes = 0, endTimestamp = 0, blocksLeft } = proposal;
  // ProposalCard draws this bar only for a vote that is active or finished, so any status other
  // than active is labelled as ended, and the remaining blocks are left out.
  const isVoteActive = voteStatus === PROPOSAL_VOTING_ACTIVE;
  return (
    <div className={styles.statusBarRow}>
      <StatusBar
        className={styles.voteStatusBar}
        max={quorumMinimumVotes}
        status={getStatusBarData(voteCounts)}
        showMarker={false}
        showPercentages={false}
        renderStatusInfoComponent={
          <Tooltip
            contentClassName={styles.quorumTooltip}
            content={`${totalVotes} votes cast, quorum requirement is ${quorumMinimumVotes} votes`}
          >
            <Text size="small" className={styles.votesReceived}>
              {totalVotes}
            </Text>
            <Text size="small">{`/${quorumMinimumVotes} votes`}</Text>
          </Tooltip>
        }
      />
      <div className={styles.voteEnd}>
        <Event eventType={isVoteActive ? VOTE_ENDS_EVENT : VOTE_ENDED_EVENT} timestamp={endTimestamp} tsDate={tsDate} />
        {isVoteActive && (
          <span>
            {blocksLeft} <T id="proposal.overview.blocksLeft" m="blocks left" />
          </span>
        )}
      </div>
    </div>
  );
};
