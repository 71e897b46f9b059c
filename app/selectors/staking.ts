/** The numbers of the wallet's tickets, the ticket price, and the estimated times of blocks. */
import type { StakeInfo } from "#app/constants/records.ts";
import { base64ToHex } from "#app/helpers/byteActions.ts";
import type { State } from "#app/store/index.ts";
import { createSelector } from "./createSelector.ts";
import { currentBlockHeight } from "./daemon.ts";
import { field } from "./field.ts";
import { chainParams, isSPV } from "./settings.ts";

const stakeInfo =
  (name: keyof StakeInfo) =>
  ({ grpc }: State): number =>
    grpc.getStakeInfoResponse?.[name] ?? 0;

/** Until the tickets are counted, all of these are 0 and must not be shown. */
export const areTicketsCounted = ({ grpc }: State): boolean => Boolean(grpc.getStakeInfoResponse);
export const ticketPoolSize = stakeInfo("poolSize");
export const allMempoolTicketsCount = stakeInfo("allMempoolTix");
export const ownMempoolTicketsCount = stakeInfo("ownMempoolTix");
export const immatureTicketsCount = stakeInfo("immature");
export const unspentTicketsCount = stakeInfo("unspent");
export const liveTicketsCount = stakeInfo("live");
export const votedTicketsCount = stakeInfo("voted");
export const missedTicketsCount = stakeInfo("missed");
export const revokedTicketsCount = stakeInfo("revoked");
export const expiredTicketsCount = stakeInfo("expired");
export const totalSubsidy = stakeInfo("totalSubsidy");
/** Without a full node the wallet cannot distinguish live tickets from missed ones. */
export const activeTicketsCount = (state: State) =>
  immatureTicketsCount(state) + (isSPV(state) ? unspentTicketsCount(state) : liveTicketsCount(state));

/** Tickets that may still vote, including unconfirmed ones. */
export const unspentTicketsCountOfDaemon = (state: State) => ownMempoolTicketsCount(state) + activeTicketsCount(state);
/** The number of tickets that the wallet has ever had; 0 while it is not loaded. */
export const ownTicketsCount = (state: State) =>
  unspentTicketsCountOfDaemon(state) +
  votedTicketsCount(state) +
  missedTicketsCount(state) +
  revokedTicketsCount(state) +
  expiredTicketsCount(state);

/** Undefined until it is known. */
export const ticketPrice = ({ grpc }: State) => grpc.getTicketPriceResponse?.ticketPrice;
export const purchaseTicketsRequestAttempt = field("control", "purchaseTicketsRequestAttempt");
/** The unsigned split transaction and tickets of a watching-only wallet's last purchase, in hexadecimal. */
export const splitTx = ({ control }: State) => base64ToHex(control.purchaseTicketsResponse?.splitTx ?? "");
export const ticketsList = createSelector([field("control", "purchaseTicketsResponse")], (response) =>
  (response?.ticketsList ?? []).map(base64ToHex),
);
export const getNoMoreLiveTickets = field("grpc", "noMoreLiveTickets");

/** The price changes after every `WorkDiffWindowSize` blocks. */
export const blocksPassedOnTicketInterval = (state: State) =>
  currentBlockHeight(state) % chainParams(state).WorkDiffWindowSize;
export const blocksNumberToNextTicket = (state: State) =>
  chainParams(state).WorkDiffWindowSize - blocksPassedOnTicketInterval(state);

export const blocksFromBestBlock = createSelector(
  [currentBlockHeight],
  (current) => (height: number) => height - current,
);
/** Estimates the Unix time of the block at a height. */
export const blockTimestampFromNow = createSelector(
  [currentBlockHeight, chainParams],
  (current, { TargetTimePerBlock }) =>
    (height: number) =>
      Math.trunc(Date.now() / 1000 + (height - current) * TargetTimePerBlock),
);
