/*
 * Renders the transactions tab: a chart of the sent and received transactions, with the received
 * and the sent amount as labelled figures. All data comes from one hook, and the markers are
 * classes of the home page's shared stylesheet.
 */
import { TransactionChart } from "#app/components/charts/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "../../HomePage.module.css";
import { AmountFigure, TabContent } from "../../TabContent/TabContent.tsx";
import { useTransactions } from "./useTransactions.ts";

export const TransactionsTab = () => {
  const { balanceReceived, balanceSent, sentAndReceivedTransactions } = useTransactions();
  return (
    <TabContent chart={<TransactionChart data={sentAndReceivedTransactions} />}>
      <AmountFigure
        marker={styles.received}
        amount={balanceReceived}
        label={<T id="home.receivedBalanceLabel" m="Received" />}
      />
      <AmountFigure marker={styles.sent} amount={balanceSent} label={<T id="home.sentBalanceLabel" m="Sent" />} />
    </TabContent>
  );
};
