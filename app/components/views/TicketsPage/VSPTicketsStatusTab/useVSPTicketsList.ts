/*
 * Collects the data and callbacks for the list of live VSP tickets. On mount it asks for the
 * tickets of each fee status; the answers come back as vspTickets, and the filter in the store
 * picks which of them are listed. The account and VSP for paying failed fees are local state and
 * are lost when the component unmounts.
 */
import { useMemo, useState } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { changeTicketsFilter } from "#app/actions/transactions/transactionPaging.ts";
import { getVSPTicketsByFeeStatus, syncVSPTicketsRequest } from "#app/actions/VSPActions.ts";
import type { SelectedVSP } from "#app/constants/config.ts";
import { useInfiniteScroll, useMountEffect, useSettings, useVSP } from "#app/hooks/index.ts";
import type { VSPFeeStatus } from "#app/reducers/grpc/normalizedTransactions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { feeStatuses } from "./ticketTypes.tsx";

const RESERVE_PX = 90;

export const useVSPTicketsList = () => {
  const dispatch = useDispatch();
  const { vspTickets } = useVSP();
  const { isVSPListingEnabled } = useSettings();
  const availableVSPs = useSelector(selectors.getAvailableVSPs);
  const rememberedVspHost = useSelector(selectors.getRememberedVspHost);
  const defaultSpendingAccount = useSelector(selectors.defaultSpendingAccount);
  const ticketsFilter = useSelector(selectors.ticketsFilter);
  const noMoreLiveTickets = useSelector(selectors.getNoMoreLiveTickets);
  // At least as many unspent tickets as the daemon counts means that nothing is left to load. This
  // or noMoreLiveTickets is enough to complete the list.
  const areAllKnown = useSelector(
    (state) => selectors.unspentTickets(state).length >= selectors.unspentTicketsCountOfDaemon(state),
  );
  const [account, setAccount] = useState(defaultSpendingAccount);
  // This is only the initial value. It has no pubkey, so onSyncVspTicketsRequest does nothing
  // until setVSP supplies a VSP with its key.
  const [vsp, setVSP] = useState<SelectedVSP | undefined>(
    rememberedVspHost ? { host: rememberedVspHost.host } : undefined,
  );

  useMountEffect(() => {
    for (const status of feeStatuses) runInBackground(dispatch(getVSPTicketsByFeeStatus(status)));
  });

  const { vspFeeStatus } = ticketsFilter;
  // null takes all statuses in the order of feeStatuses, while 2 takes vspTickets[2] alone. A
  // status not answered yet adds no tickets.
  const tickets = useMemo(
    () => (vspFeeStatus === null ? feeStatuses : [vspFeeStatus]).flatMap((status) => vspTickets?.[status] ?? []),
    [vspFeeStatus, vspTickets],
  );
  return {
    tickets,
    vspFeeStatus,
    // The other filters are copied, because the action gets the whole filter.
    onChangeSelectedType: (chosen: VSPFeeStatus | null) =>
      dispatch(changeTicketsFilter({ ...ticketsFilter, vspFeeStatus: chosen })),
    list: useInfiniteScroll({
      isStake: true,
      filter: ticketsFilter,
      reservePx: RESERVE_PX,
      isComplete: noMoreLiveTickets || areAllKnown,
    }),
    hasVSPTicketsError: useSelector(selectors.getHasVSPTicketsError),
    isSyncingTickets: useSelector(selectors.isSyncingTickets),
    account,
    setAccount,
    vsp,
    setVSP,
    availableVSPs: isVSPListingEnabled ? (availableVSPs ?? []) : [],
    onSyncVspTicketsRequest: (passphrase: string | null) => {
      // the dialog can't be submitted without them
      if (!passphrase || !account || !vsp?.pubkey) return;
      const { host: vspHost, pubkey: vspPubkey } = vsp;
      runInBackground(dispatch(syncVSPTicketsRequest({ passphrase, vspHost, vspPubkey, account: account.value })));
    },
  };
};
