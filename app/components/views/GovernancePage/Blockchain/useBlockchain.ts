/*
 * Requests the wallet's VSP tickets on mount, then joins them by host with the known VSPs to find
 * the outdated ones in use.
 */
import { useMemo } from "react";
import { getUnspentUnexpiredVspTickets } from "#app/actions/VSPActions.ts";
import { useMountEffect } from "#app/hooks/index.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/** The agendas, and the VSPs with tickets of this wallet that are too old for its vote choices. */
export const useBlockchain = () => {
  const dispatch = useDispatch();
  const availableVSPs = useSelector(selectors.getAvailableVSPs);
  const ticketsByHost = useSelector(selectors.unspentUnexpiredVspTickets);
  useMountEffect(() => void dispatch(getUnspentUnexpiredVspTickets()));
  const outdatedUsedVsps = useMemo(() => {
    const outdated = new Set(availableVSPs?.flatMap((vsp) => (vsp.outdated ? [`https://${vsp.host}`] : [])));
    // Until both lists have arrived the result is empty, so no warning shows too early.
    return (ticketsByHost ?? []).flatMap(({ host, tickets }) =>
      tickets.length > 0 && outdated.has(host) ? [host] : [],
    );
  }, [availableVSPs, ticketsByHost]);
  return { allAgendas: useSelector(selectors.allAgendas), outdatedUsedVsps };
};
