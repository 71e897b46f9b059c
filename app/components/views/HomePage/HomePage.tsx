/*
 * Draws the total balance, a set of tabs and the two recent lists, provided that there is a wallet
 * service. One hook delivers the data for all of them, and both lists share the loading flag and
 * the date function. A hardware wallet gets neither the tickets tab nor the staking list.
 */
import { useState } from "react";
import { ErrorScreen } from "#app/components/ErrorScreen/index.ts";
import { StandalonePage } from "#app/components/layout/index.ts";
import { Balance, TabsHeader } from "#app/components/shared/index.ts";
import { classNames } from "#app/du-do/index.ts";
import { useService } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./HomePage.module.css";
import { RecentTickets } from "./RecentTickets/RecentTickets.tsx";
import { RecentTransactions } from "./RecentTransactions/RecentTransactions.tsx";
import { BalanceTab, TicketsTab, TransactionsTab } from "./Tabs/index.ts";
import { useHomePage } from "./useHomePage.ts";

/**
 * Both lists take it as their limit: of twelve transactions, five are shown.
 */
const ROWS_NUMBER_ON_TABLE = 5;

/**
 * The tabs are constants outside the component, so their objects stay the same from render to
 * render.
 */
const balanceTab = {
  label: <T id="home.tab.balance" m="Balance" />,
  component: <BalanceTab />,
  icon: styles.balanceIcon,
};
/**
 * Left out of the tabs for a hardware wallet.
 */
const ticketsTab = {
  label: <T id="home.tab.tickets" m="Tickets" />,
  component: <TicketsTab />,
  icon: styles.ticketsIcon,
};
/**
 * Third in an ordinary wallet, but second in a hardware wallet.
 */
const transactionsTab = {
  label: <T id="home.tab.transactions" m="Transactions" />,
  component: <TransactionsTab />,
  icon: styles.txIcon,
};

/** The overview: the total balance, its recent changes, and the latest transactions. */
export const HomePage = () => {
  // Overview is a component of its own so that its hooks run only while there is a service. When
  // the service goes away it unmounts, and the tab selection starts again at the first one.
  const { walletService } = useService();
  return walletService ? <Overview /> : <ErrorScreen />;
};

const Overview = () => {
  // A position in the tabs actually shown: 1 means tickets among three tabs, but transactions
  // among two.
  const [activeTabIndex, setActiveTabIndex] = useState(0);
  // What remains in recent is spread into both lists and has to include the loading flag and the
  // date function they require.
  const { totalBalance, transactions, tickets, isHardwareWallet, goToTransactionHistory, goToMyTickets, ...recent } =
    useHomePage();
  return (
    <StandalonePage className={styles.page}>
      <div className={styles.top}>
        <header className={styles.overviewHeader}>
          <Balance
            amount={totalBalance}
            title
            classNameWrapper={styles.overviewBalance}
            classNameUnit={styles.overviewBalanceUnit}
          />
          <h1 className={styles.overviewBalanceLabel}>
            <T id="home.currentTotalBalanceLabel" m="Current Total Balance" />
          </h1>
        </header>
        <TabsHeader
          tabs={isHardwareWallet ? [balanceTab, transactionsTab] : [balanceTab, ticketsTab, transactionsTab]}
          activeTabIndex={activeTabIndex}
          setActiveTabIndex={setActiveTabIndex}
          className={styles.tabs}
          wrapperClassName={styles.tabsWrapper}
        />
      </div>
      <div className={classNames(styles.overviewTransactionsTicket, styles.isRow)}>
        <RecentTransactions
          {...recent}
          transactions={transactions}
          rowNumber={ROWS_NUMBER_ON_TABLE}
          goToTransactionHistory={goToTransactionHistory}
        />
        {!isHardwareWallet && (
          <RecentTickets {...recent} tickets={tickets} rowNumber={ROWS_NUMBER_ON_TABLE} goToMyTickets={goToMyTickets} />
        )}
      </div>
    </StandalonePage>
  );
};
