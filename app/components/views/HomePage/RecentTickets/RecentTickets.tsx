/*
 * Shows the latest tickets, or two links to tutorials when there are none. Both cases use the same
 * frame, which replaces the content with an indicator during loading. The tutorials are plain
 * routes, while the link to all tickets runs a callback from the parent.
 */
import { Link } from "react-router";
import TxHistory from "#app/components/shared/TxHistory/index.ts";
import { Link as ActionLink } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { RecentList } from "../RecentList/RecentList.tsx";
import styles from "./RecentTickets.module.css";

type Props = {
  /**
   * May be longer than the number of rows; the limit is applied by TxHistory.
   */
  tickets: readonly NormalizedStakeTransaction[];
  tsDate: (seconds: number) => Date;
  /**
   * True while the request for the history is running, which covers transactions and tickets
   * alike.
   */
  getTransactionsRequestAttempt: boolean;
  rowNumber: number;
  goToMyTickets: () => void;
};

export const RecentTickets = (props: Props) => {
  const { tickets, getTransactionsRequestAttempt, rowNumber, goToMyTickets, tsDate } = props;
  // Shared by both branches, so an empty list that is still loading shows the indicator and not
  // "No tickets yet".
  const frame = { className: styles.ticketTxWrapper, isLoading: getTransactionsRequestAttempt };
  if (tickets.length === 0) {
    return (
      <RecentList {...frame} title={<T id="home.noTickets.title" m="No tickets yet" />}>
        <div className={styles.overviewNoTickets}>
          <Link className={styles.whatIsStaking} to="/tutorial/staking">
            <T id="home.noTickets.staking" m="What is Staking (Proof-of-Stake)?" /> →
          </Link>
          <Link className={styles.ticketLifeCycle} to="/tutorial/ticketLifecycle">
            <T id="home.noTickets.lifecycle" m="Learn About the Ticket Lifecycle" /> →
          </Link>
        </div>
      </RecentList>
    );
  }
  // The "See all" link exists only here, as an empty list has nothing more to show.
  return (
    <RecentList
      {...frame}
      title={<T id="home.ticketActivityTitle" m="Staking Activity" />}
      seeAll={
        <ActionLink onClick={goToMyTickets}>
          <T id="home.ticketActivityHistory" m="See all" /> →
        </ActionLink>
      }
    >
      <TxHistory overview limit={rowNumber} transactions={tickets} tsDate={tsDate} />
    </RecentList>
  );
};
