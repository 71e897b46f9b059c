/*
 * Shows the latest regular transactions, or ways to get the first funds when there are none. The
 * number of rows and the link to the history come from the parent, and the frame decides between
 * content and loading indicator. Of the two links for an empty wallet, one is a route in the app
 * and the other leads to the public site.
 */
import { Link } from "react-router";
import { ExternalLink } from "#app/components/shared/index.ts";
import TxHistory from "#app/components/shared/TxHistory/index.ts";
import { MAIN_SITE } from "#app/constants/endpoints.ts";
import { Link as ActionLink } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { NormalizedRegularTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { RecentList } from "../RecentList/RecentList.tsx";
import styles from "./RecentTransactions.module.css";

type Props = {
  /**
   * Regular transactions only; tickets have their own type and list.
   */
  transactions: readonly NormalizedRegularTransaction[];
  /**
   * Takes seconds, not the milliseconds of a JavaScript Date.
   */
  tsDate: (seconds: number) => Date;
  getTransactionsRequestAttempt: boolean;
  /**
   * An upper bound: with two transactions and a limit of five, there are two to show.
   */
  rowNumber: number;
  goToTransactionHistory: () => void;
};

export const RecentTransactions = (props: Props) => {
  const { transactions, getTransactionsRequestAttempt, rowNumber, goToTransactionHistory, tsDate } = props;
  // Carries the loading flag into both branches, so a wallet isn't called empty before its
  // transactions have arrived.
  const frame = { className: styles.wrapper, isLoading: getTransactionsRequestAttempt };
  if (transactions.length === 0) {
    return (
      <RecentList {...frame} title={<T id="home.noTransactions.title" m="No transactions yet" />}>
        <div className={styles.overviewNoTransactions}>
          <Link className={styles.receive} to="/transactions/receive">
            <T id="home.noTransactions.receiveLink" m="Generate a TAV Address for receiving funds" /> →
          </Link>
          <ExternalLink className={styles.buy} href={`${MAIN_SITE}/exchanges`}>
            <T id="home.noTransactions.buyFromExchanges" m="Buy Tavrel from Exchanges" /> →
          </ExternalLink>
        </div>
      </RecentList>
    );
  }
  // All transactions are handed over, and TxHistory cuts them to the limit.
  return (
    <RecentList
      {...frame}
      title={<T id="home.recentTransactionsTitle" m="Recent Transactions" />}
      seeAll={
        <ActionLink onClick={goToTransactionHistory}>
          <T id="home.recentTransactionsHistory" m="See all" /> →
        </ActionLink>
      }
    >
      <TxHistory overview limit={rowNumber} transactions={transactions} tsDate={tsDate} />
    </RecentList>
  );
};
