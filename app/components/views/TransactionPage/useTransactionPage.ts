/*
 * Supplies the transaction page with a record, its decoded form and the actions on it. The store's
 * lists are asked first and then the wallet. A mined record that came from the wallet is shown at
 * once, while a background read of the history looks for the height of its block. A listed record
 * takes precedence over a found one, so changes in the store reach the page without a new load.
 * When the record leaves the lists, the load runs again.
 */
import { useEffect, useRef, useState } from "react";
import { abandonTransactionAttempt } from "#app/actions/application/housekeeping.ts";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { logError } from "#app/actions/core/errorLog.ts";
import { decodeRawTransaction, getAmountFromTxInputs } from "#app/actions/transactions/transactionInputs.ts";
import { getVSPTicketStatus } from "#app/actions/VSPActions.ts";
import { publishUnminedTransactionsAttempt } from "#app/actions/wallet/peers.ts";
import { errorMessage } from "#app/helpers/errors.ts";
import { required } from "#app/helpers/required.ts";
import type { VSPTicketStatus } from "#app/helpers/serviceAnswers.ts";
import { useFetch, usePrevious } from "#app/hooks/index.ts";
import type { NormalizedWalletTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import * as selectors from "#app/selectors/index.ts";
import { type Command, WalletClosed } from "#app/store/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { findInHistory, findTransaction } from "./findTransaction.ts";
import type { DecodedTransaction } from "./TransactionContent/nonWalletParts.tsx";

/** With the amounts of its inputs, if the wallet has the transactions that they spend. */
const decode =
  ({ rawTx, txHash, isStake }: NormalizedWalletTransaction): Command<DecodedTransaction | undefined> =>
  async (dispatch) => {
    if (!rawTx) return undefined;
    const decodedTx = dispatch(decodeRawTransaction(rawTx, txHash));
    // The amounts of the inputs are looked up for regular transactions only; a stake transaction
    // keeps its plain decoded form.
    if (isStake) return decodedTx;
    try {
      return await dispatch(getAmountFromTxInputs(decodedTx));
    } catch (error) {
      // A closed wallet ends the whole load. Any other error costs just the input amounts, because
      // the decoded transaction is still returned.
      if (error instanceof WalletClosed) throw error;
      logError("The amounts of a transaction's inputs could not be read", error);
      return decodedTx;
    }
  };

/** The wallet has no such transaction; after any other error it may have one. */
class UnknownTransaction extends Error {}

const failureOf = (error: unknown): string | undefined =>
  error instanceof UnknownTransaction ? undefined : errorMessage(error);

/** A transaction from the page's lists, or else from the wallet. */
export const useTransactionPage = (txHash: string) => {
  const dispatch = useDispatch();
  const listed = useSelector(
    (state) =>
      selectors.regularTransactions(state).get(txHash) ??
      selectors.stakeTransactions(state).get(txHash) ??
      selectors.olderTickets(state).get(txHash),
  );
  const [found, setFound] = useState<NormalizedWalletTransaction>();
  const [decodedTx, setDecodedTx] = useState<DecodedTransaction>();
  const [ticketStatus, setTicketStatus] = useState<VSPTicketStatus>();
  const voteChoices = useSelector(selectors.voteChoices);

  const search = useRef<AbortController>(undefined);
  useEffect(() => {
    // Made in the effect and not during render: React's strict mode runs an effect, its cleanup
    // and the effect again, and a controller made once would then stay aborted. Effects run in the
    // order of their declaration, so this one stands before useFetch, whose load needs the signal.
    search.current = new AbortController();
    return () => search.current?.abort();
  }, []);
  const findHeight = async () => {
    const mined = await dispatch(findInHistory(txHash, required(search.current, "search").signal));
    if (mined) setFound(mined);
  };

  const [state, send] = useFetch({
    initial: (send) => send({ type: "FETCH" }),
    load: async () => {
      const record = listed ?? (await dispatch(findTransaction(txHash)));
      // Set before the check, so that a search without a result also clears the record that an
      // earlier load left here.
      setFound(record);
      if (!record) throw new UnknownTransaction();
      setDecodedTx(await dispatch(decode(record)));
      // Not awaited, so the page can show the transaction before the history is read. A pending
      // record has no block to look for, and a listed one is not searched for at all.
      if (record !== listed && !record.isPending) runInBackground(findHeight());
    },
  });

  // its block was replaced, and perhaps another transaction has spent its coins
  const wasListed = usePrevious(Boolean(listed));
  const isGone = wasListed && !listed;
  useEffect(() => {
    // Until this load ends, the page still shows the record that the first load stored in `found`.
    if (isGone) send({ type: "FETCH" });
  }, [isGone, send]);

  /** The lists are updated with its block. */
  const viewedTransaction = listed ?? found;
  const isAsking = useSelector(selectors.getVSPTicketStatusAttempt);
  const isSigning = useSelector(selectors.isSigningMessage);

  return {
    state,
    failure: state.matches("failure") ? failureOf(state.context.error) : undefined,
    viewedTransaction,
    decodedTx,
    currentBlockHeight: useSelector(selectors.currentBlockHeight),
    agendas: useSelector(selectors.allAgendas),
    // Undefined while there are no vote choices, or when none of them is for this agenda.
    getAgendaSelectedChoice: (agendaId: string) =>
      voteChoices?.find((choice) => choice.agendaId === agendaId)?.choiceId,
    VSPTicketStatus: ticketStatus,
    isAskingVSP: Boolean(isAsking || isSigning),
    getVSPTicketStatus: async (passphrase: string) => {
      // A regular transaction, or none at all, ends the call before the passphrase is used.
      if (!viewedTransaction?.isStake) return;
      setTicketStatus(await dispatch(getVSPTicketStatus(passphrase, viewedTransaction, decodedTx)));
    },
    abandonTransaction: (hash: string) => dispatch(abandonTransactionAttempt(hash)),
    publishUnminedTransactions: () => dispatch(publishUnminedTransactionsAttempt()),
  };
};
