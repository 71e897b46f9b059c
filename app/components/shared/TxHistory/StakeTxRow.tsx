/*
 * Draws tickets that are no longer waiting to vote, as well as votes and revocations, and supplies
 * the summary that live tickets share. `StakeSummary` shows icon, type, time and price;
 * `StakeTxRow` passes it the leave time and adds the reward, the days until the vote and the
 * account. The days appear only when the status is voted and a leave timestamp exists.
 */
import type { ReactNode } from "react";
import { VOTED } from "#app/constants/quelmont.ts";
import { classNames, Tooltip } from "#app/du-do/index.ts";
import { diffBetweenTwoTs } from "#app/helpers/dateFormat.ts";
import { T } from "#app/i18n/T.tsx";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { Balance } from "../Balance/index.ts";
import { isLive, messageByType } from "./kinds.ts";
import type { TxRowProps } from "./RegularTxRow.tsx";
import { TicketPriceMessage } from "./TicketPriceMessage.tsx";
import styles from "./TxHistory.module.css";

type Props = TxRowProps<NormalizedStakeTransaction>;

/** The ticket's status; nothing if it is unknown. */
const StakeType = ({ tx }: Pick<Props, "tx">) => {
  // A ticket is named by its status, other records by their type, so a vote whose status is voted
  // reads "Vote" and not "Voted".
  const message = messageByType[tx.txType === "ticket" ? tx.status : tx.txType];
  if (message) return <T id={message.id} m={message.defaultMessage} />;
  // Only a ticket with an unknown status stays blank; another unknown type is spelled out.
  return tx.txType === "ticket" ? null : "(unknown type)";
};

/**
 * Both messages have the same default text but different ids, so a translation can word live
 * tickets differently. The `isLive` prop is a boolean and hides the imported function of that
 * name.
 */
const InOverview = ({ isLive, typeMsg }: { isLive: boolean; typeMsg: ReactNode }) =>
  isLive ? (
    <T id="ticket.type.liveTicketLabel" m="Ticket, {typeMsg}" values={{ typeMsg }} />
  ) : (
    <T id="ticket.type.ticketLabel" m="Ticket, {typeMsg}" values={{ typeMsg }} />
  );

/** The icon, type and price of a ticket, with `time` between them. */
export const StakeSummary = ({ tx, kind, overview, time }: Pick<Props, "tx" | "kind" | "overview" | "time">) => {
  const typeMsg = <StakeType key="type" tx={tx} />;
  // The icon class follows the same choice between status and type as the label, not `kind`. The
  // time's container is drawn even for a pending ticket, where it is empty.
  return (
    <>
      <div className={styles.iconContainer}>
        <span className={classNames(styles.icon, styles[tx.txType === "ticket" ? tx.status : tx.txType])} />
        <span className={styles.stakeType}>
          {overview ? <InOverview isLive={isLive(kind)} typeMsg={typeMsg} /> : typeMsg}
        </span>
      </div>
      <div className={styles.timeDateSpacer}>{!tx.isPending && time}</div>
      <Tooltip content={<TicketPriceMessage ticketPrice={tx.ticketPrice} />} className={styles.ticketPriceContainer}>
        <Balance amount={tx.ticketPrice} flat={overview} />
      </Tooltip>
    </>
  );
};

/** A spent, missed or expired ticket, a vote, or a revocation. */
export const StakeTxRow = ({ tx, kind, overview, leaveTime }: Props) => (
  <div className={classNames(styles.myTickets, overview ? styles.overview : styles.columns)}>
    <StakeSummary {...{ tx, kind, overview }} time={leaveTime} />
    <div className={styles.ticketDetailsContainer}>
      <Tooltip
        className={styles.ticketRewardContainer}
        content={
          <T
            id="history.ticket.rewardMesage"
            m="{rewardLabel}: {reward}"
            values={{
              rewardLabel: <T key="label" id="history.ticket.rewardLabel" m="Ticket Reward" />,
              reward: <Balance key="reward" amount={tx.ticketReward} />,
            }}
          />
        }
      >
        <Balance amount={tx.ticketReward} noSmallAmount flat classNameWrapper={styles.ticketReward} />
      </Tooltip>
      {tx.status === VOTED && tx.leaveTimestamp && (
        <DaysToVote days={diffBetweenTwoTs(tx.leaveTimestamp, tx.enterTimestamp)} />
      )}
    </div>
    <div className={classNames(styles.accountName, styles.stakeAccount)}>{tx.accountName}</div>
  </div>
);

/**
 * `days` is the difference between the leave and enter timestamps; `StakeTxRow` checks first that
 * the leave timestamp is set.
 */
const DaysToVote = ({ days }: { days: number }) => {
  // The plural rule turns 1 into "1 day" and 28 into "28 days". The same element serves as the
  // visible text and as the value in the tooltip.
  const daysToVote = (
    <T key="days" id="statusSmall.daysToVotePlural" m="{days, plural, one {# day} other {# days}}" values={{ days }} />
  );
  return (
    <Tooltip
      className={styles.daysToVoteContainer}
      content={
        <T
          id="ticket.daysToVoteMessage"
          m="{daysToVoteLabel}: {daysToVote}"
          values={{
            daysToVoteLabel: <T key="label" id="ticket.daysToVoteLabel" m="Ticket Days To Vote" />,
            daysToVote,
          }}
        />
      }
    >
      <span className={styles.daysToVote}>{daysToVote}</span>
    </Tooltip>
  );
};
