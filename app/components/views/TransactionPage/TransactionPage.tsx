/*
 * Draws one transaction, chosen by the hash in the route. The hook supplies a state machine and
 * the record, and the states loading, success and failure each fill the body in their own way. The
 * header gets the record in every state, so it must cope with undefined.
 */
import { useParams } from "react-router";
import { TavrelLoading } from "#app/components/indicators/index.ts";
import { StandalonePage } from "#app/components/layout/index.ts";
import { T } from "#app/i18n/T.tsx";
import { TransactionContent } from "./TransactionContent/TransactionContent.tsx";
import { TransactionHeader } from "./TransactionHeader/TransactionHeader.tsx";
import styles from "./TransactionPage.module.css";
import { useTransactionPage } from "./useTransactionPage.ts";

/** The details of one transaction. */
export const TransactionPage = () => {
  const { txHash = "" } = useParams();
  // An undefined `failure` in the failure state selects the "not found" text below.
  const { state, failure, viewedTransaction, ...details } = useTransactionPage(txHash);
  return (
    <StandalonePage header={<TransactionHeader transaction={viewedTransaction} />} className={styles.standalonePage}>
      {state.matches("loading") && <TavrelLoading className={styles.loading} />}
      {state.matches("success") && viewedTransaction && (
        <TransactionContent transactionDetails={viewedTransaction} {...details} />
      )}
      {state.matches("failure") && (
        <p className={styles.notFound}>{failure ?? <T id="txDetails.notFound" m="Transaction not found" />}</p>
      )}
    </StandalonePage>
  );
};
