/*
 * Puts the body of the transaction page together: the summary, the buttons for a pending
 * transaction, the inputs and outputs, and the properties. The parts that belong to others are
 * worked out once here and handed to both the summary and the flow, so the two apply their limit
 * to the same outputs.
 */
import { KeyBlueButton } from "#app/components/buttons/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { NormalizedWalletTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import type { AgendaEntry } from "#app/selectors/governance.ts";
import { Flow } from "./Flow.tsx";
import { type DecodedTransaction, nonWalletParts } from "./nonWalletParts.tsx";
import { Properties } from "./Properties.tsx";
import { Summary } from "./Summary.tsx";
import styles from "./TransactionContent.module.css";
import type { VSPStatusProps } from "./VSPStatus.tsx";

export type TransactionContentProps = VSPStatusProps & {
  transactionDetails: NormalizedWalletTransaction;
  /**
   * While this is absent, the lists of others' inputs and outputs are empty, and the wallet's own
   * data is shown without them.
   */
  decodedTx?: DecodedTransaction;
  currentBlockHeight?: number;
  agendas: readonly AgendaEntry[];
  getAgendaSelectedChoice: (agendaId: string) => string | undefined;
  abandonTransaction: (txHash: string) => unknown;
  /**
   * Takes no hash, unlike abandoning, so the call does not say which transaction is on display.
   */
  publishUnminedTransactions: () => unknown;
};

/**
 * The props that are not named here go to the summary unchanged, which keeps the VSP and agenda
 * props out of this component.
 */
export const TransactionContent = ({
  transactionDetails: transaction,
  decodedTx,
  abandonTransaction,
  publishUnminedTransactions,
  ...known
}: TransactionContentProps) => {
  const nonWallet = nonWalletParts(transaction, decodedTx);
  return (
    <>
      <Summary transaction={transaction} nonWalletOutputs={nonWallet.outputs} {...known} />
      {transaction.isPending && (
        <div className={styles.buttonContainer}>
          <KeyBlueButton className={styles.rebroadcastBtn} onClick={() => publishUnminedTransactions()}>
            <T id="txDetails.rebroadcastTransactions" m="Rebroadcast Transaction" />
          </KeyBlueButton>
          <KeyBlueButton onClick={() => abandonTransaction(transaction.txHash)}>
            <T id="txDetails.abandontTransaction" m="Abandon Transaction" />
          </KeyBlueButton>
        </div>
      )}
      <Flow transaction={transaction} {...nonWallet} />
      <Properties transaction={transaction} />
    </>
  );
};
