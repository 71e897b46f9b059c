/*
 * Draws the transaction history: a subtitle with the filter controls above one scrolling list.
 * `useHistoryTab` supplies the matching rows, the stored filter and the paging state, while
 * `useHistoryFilter` holds what the controls show and passes a changed filter back to the store.
 * The stored filter then comes down again with other rows.
 */
import {
  LinearProgressSmall,
  LoadingMoreTransactionsIndicator,
  NoMoreTransactionsIndicator,
  NoTransactions,
} from "#app/components/indicators/index.ts";
import { Subtitle } from "#app/components/shared/index.ts";
import TxHistory from "#app/components/shared/TxHistory/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { FilterBar } from "./FilterBar.tsx";
import styles from "./HistoryPage.module.css";
import { useHistoryFilter } from "./useHistoryFilter.ts";
import { useHistoryTab } from "./useHistoryTab.ts";

/** All regular transactions. More are loaded when the user scrolls near the end. */
export const HistoryPage = () => {
  const tab = useHistoryTab();
  const { transactions, transactionsFilter, isNarrowed, progress } = tab;
  const { scroller, onScroll, loadMore, isAtEnd } = tab.list;
  // The controls keep their own state, which can run ahead of `transactionsFilter` for a moment;
  // `FilterBar` gets both.
  const filter = useHistoryFilter(transactionsFilter, tab.onChangeTransactionsFilter);
  const tsDate = useSelector(selectors.tsDate);

  // The foot of the list has three states: more can be loaded, everything is loaded, or everything
  // is loaded and nothing matches. An empty list alone does not mean "no transactions", because
  // later pages may still hold a match.
  return (
    <div className={styles.historyPageContent}>
      <Subtitle
        title={<T id="history.subtitle" m="Transaction History" />}
        className={styles.isRow}
        docUrl={`${DOCUMENTATION_SITE}/wallets/quelmont/using-quelmont/#history`}
      >
        <FilterBar filter={transactionsFilter} {...filter} />
      </Subtitle>
      <div ref={scroller} className={styles.list} onScroll={onScroll}>
        {/* the menu links to "/transactions", which opens this tab */}
        <TxHistory transactions={transactions} tsDate={tsDate} path="/transactions/history" />
        {!isAtEnd && (
          <div className={styles.loading}>
            <LoadingMoreTransactionsIndicator onClick={loadMore} />
            {isNarrowed && <LinearProgressSmall min={0} max={1} value={progress} className={styles.progress} />}
          </div>
        )}
        {isAtEnd && (transactions.length > 0 ? <NoMoreTransactionsIndicator /> : <NoTransactions />)}
      </div>
    </div>
  );
};
