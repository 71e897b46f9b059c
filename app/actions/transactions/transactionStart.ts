/**
 * Loads the newest transactions when a wallet has opened: those that the overview shows, and with them the first part
 * of the history. A long history must not delay the start, so only a limited number is loaded; the entries that the
 * overview still lacks are loaded in the background.
 */
import { wallet } from "#app/bridge.ts";
import type { TransactionRecord } from "#app/constants/records.ts";
import type { MaturingBlockHeights } from "#app/reducers/grpc/accounts.ts";
import {
  areTicketsCounted,
  chainParams,
  currentBlockHeight,
  ownTicketsCount,
  requireWalletService,
} from "#app/selectors/index.ts";
import type { Command, State } from "#app/store/index.ts";
import { answerOrderOf } from "../core/answerOrder.ts";
import { enqueue } from "../core/enqueue.ts";
import { mergedHeights, transactionsMaturingHeights } from "./maturingHeights.ts";
import { readBlocks } from "./minedTransactions.ts";
import { RecentTransactions } from "./recentTransactions.ts";
import { divideTransactions, normalizeBatchTx } from "./transactionNormalizing.ts";
import { withFeeStatus } from "./transactionPaging.ts";

/** The number of transactions per request, and the most that are loaded at the start. */
const REQUEST_TX_COUNT = 50;
const START_TX_COUNT = 200;

/**
 * The background search for the overview's missing entries: its delay, so that the first screen comes first, and its
 * limits.
 */
const SEARCH_DELAY = 3000;
const SEARCH_REQUEST_TX_COUNT = 500;
const SEARCH_TX_COUNT = 20_000;

const QUESTION = "the newest transactions";

export const getStartupTransactions = (): Command => (dispatch, _getState, session) =>
  enqueue(session, "transactions", () => dispatch(loadNewest()));

const loadNewest = (): Command => async (dispatch, getState, session) => {
  dispatch({ type: "GETSTARTUPTRANSACTIONS_ATTEMPT" });
  const order = answerOrderOf(session);
  const question = order.ask();
  const service = requireWalletService(getState());
  const params = chainParams(getState());
  const tip = currentBlockHeight(getState());
  const maturingFrom = tip - Math.max(params.TicketMaturity, params.CoinbaseMaturity, params.SStxChangeMaturity);
  const recent = new RecentTransactions();

  const { unmined } = await wallet.getTransactions(service, -1, -1, REQUEST_TX_COUNT);
  recent.take(unmined);
  const read = [...unmined];
  let maturing: MaturingBlockHeights = {};
  let next = tip;
  while (next >= 1) {
    const { mined } = await wallet.getTransactions(service, next, 1, REQUEST_TX_COUNT);
    recent.take(mined);
    read.push(...mined);
    if (next >= maturingFrom) maturing = mergedHeights(maturing, transactionsMaturingHeights(mined, params));
    next = nextBelow(mined);
    if (recent.isFull || read.length >= START_TX_COUNT) break;
  }

  const records = (await dispatch(normalizeBatchTx(read))).map(withFeeStatus(getState()));
  const byHash = new Map(records.map((record) => [record.txHash, record]));
  const shown = ({ regular, stake }: Pick<RecentTransactions, "regular" | "stake">) =>
    divideTransactions([...regular, ...stake].flatMap(({ txHash }) => byHash.get(txHash ?? "") ?? []));
  const { regularTransactions: recentRegularTxs, stakeTransactions: recentStakeTxs } = shown(recent.emptied());
  order.accept(QUESTION, question);
  dispatch({
    type: "GETSTARTUPTRANSACTIONS_SUCCESS",
    recentRegularTxs,
    recentStakeTxs,
    maturingBlockHeights: Object.fromEntries(Object.entries(maturing).filter(([height]) => Number(height) >= tip)),
    ...divideTransactions(records),
  });
  if (next >= 1 && !recent.isFull) session.after(SEARCH_DELAY, () => dispatch(fillRecent(recent, next, question)));
};

/** The height at which to continue below these transactions; 0 when there are none. */
const nextBelow = (mined: readonly TransactionRecord[]): number => (mined.at(-1)?.height ?? 1) - 1;

/** Whether the number of tickets is known, and zero. */
const hasNoTickets = (state: State): boolean => areTicketsCounted(state) && ownTicketsCount(state) === 0;

/** Adds older transactions to the overview's short lists only: the history must have no gaps. */
const fillRecent =
  (recent: RecentTransactions, from: number, question: number): Command =>
  async (dispatch, getState, session) => {
    let next = from;
    for (let read = 0; next >= 1 && read < SEARCH_TX_COUNT && !recent.isFull; ) {
      if (recent.lacksOnlyStake && hasNoTickets(getState())) break;
      const mined: TransactionRecord[] = [];
      await dispatch(readBlocks(next, 1, SEARCH_REQUEST_TX_COUNT, (some) => mined.push(...some)));
      recent.take(mined);
      read += mined.length;
      next = nextBelow(mined);
    }
    const { regular, stake } = recent.emptied();
    const records = await dispatch(normalizeBatchTx([...regular, ...stake]));
    const found = divideTransactions(records.map(withFeeStatus(getState())));
    // the wallet's transactions were reloaded meanwhile
    if (answerOrderOf(session).isOutdated(QUESTION, question)) return;
    dispatch({
      type: "RECENTTRANSACTIONS_FILLED",
      recentRegularTxs: found.regularTransactions,
      recentStakeTxs: found.stakeTransactions,
    });
  };
