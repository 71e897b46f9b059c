/**
 * Finds the unspent tickets that are older than the transactions loaded at the start. VSPs still have to vote with
 * them, and closing the application warns of their unpaid fees.
 */
import { wallet } from "#app/bridge.ts";
import { UNSPENT_TICKETS } from "#app/constants/quelmont.ts";
import type { TicketRecord } from "#app/constants/records.ts";
import { strHashToRaw } from "#app/helpers/byteActions.ts";
import {
  chainParams,
  currentBlockHeight,
  requireWalletService,
  unspentTickets,
  unspentTicketsCountOfDaemon,
} from "#app/selectors/index.ts";
import type { Command } from "#app/store/index.ts";
import { enqueue } from "../core/enqueue.ts";
import { stakeTransactionNormalizer } from "./transactionNormalizing.ts";
import { withFeeStatus } from "./transactionPaging.ts";

/** Reads the newest blocks first, and doubles their number each time: most tickets vote soon. */
const FIRST_BLOCK_COUNT = 2000;

/** Reads nothing when as many tickets are loaded as the daemon counts. */
export const findOlderTickets = (): Command => (dispatch, _getState, session) =>
  enqueue(session, "transactions", () => dispatch(find()));

const find = (): Command => async (dispatch, getState) => {
  const state = getState();
  const loaded = new Set(unspentTickets(state).map(({ txHash }) => txHash));
  const counted = state.grpc.getStakeInfoResponse ? unspentTicketsCountOfDaemon(state) : Number.POSITIVE_INFINITY;
  const missing = counted - loaded.size;
  const { TicketExpiry, TicketMaturity } = chainParams(state);
  const tip = currentBlockHeight(state);
  // no ticket can be older than this
  const lowest = Math.max(1, tip - TicketExpiry - TicketMaturity);
  const found: TicketRecord[] = [];
  let blockCount = FIRST_BLOCK_COUNT;
  for (let to = tip; to >= lowest && found.length < missing; to -= blockCount, blockCount *= 2) {
    const from = Math.max(lowest, to - blockCount + 1);
    for (const record of await wallet.getTickets(requireWalletService(state), from, to)) {
      if (record.block && UNSPENT_TICKETS.includes(record.status) && !loaded.has(record.ticket.txHash ?? ""))
        found.push(record);
    }
  }
  if (found.length === 0) return;
  const tickets = found.map((record) => dispatch(stakeTransactionNormalizer(asTransaction(record))));
  dispatch({ type: "OLDERTICKETS_FOUND", olderTickets: tickets.map(withFeeStatus(getState())) });
};

const asTransaction = ({ ticket, block, spender, status = "unknown" }: TicketRecord) => {
  const purchase = { ...ticket, blockHash: block && strHashToRaw(block.hash) };
  return { ...purchase, ticket: purchase, spender, status };
};
