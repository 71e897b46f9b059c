/** The VSPs that still have to vote with tickets of this wallet. */
import { wallet } from "#app/bridge.ts";
import { UNSPENT_TICKETS } from "#app/constants/quelmont.ts";
import type { VSPTicketsByHost } from "#app/reducers/vsp.ts";
import { requireWalletService } from "#app/selectors/index.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { logFailure } from "../core/backgroundWork.ts";

/** Returns the tickets that have not voted yet, grouped by VSP. Returns nothing after a failure. */
export const getUnspentUnexpiredVspTickets =
  (): Command<VSPTicketsByHost[] | undefined> => async (dispatch, getState) => {
    const reading = runRequest(dispatch, "GETUNSPENTUNEXPIREDVSPTICKETS", async () => {
      const byHost = new Map<string, string[]>();
      // with the unmined ones, which their VSP has already
      for (const { ticket, status } of await wallet.getTickets(requireWalletService(getState()), 0, -1)) {
        if (!ticket.vspHost || !ticket.txHash || !UNSPENT_TICKETS.includes(status)) continue;
        const tickets = byHost.get(ticket.vspHost);
        if (tickets) tickets.push(ticket.txHash);
        else byHost.set(ticket.vspHost, [ticket.txHash]);
      }
      return { vsps: [...byHost].map(([host, tickets]) => ({ host, tickets })) };
    });
    return (await logFailure(reading))?.vsps;
  };

/**
 * Adds the VSPs of the wallet's own tickets to the listed ones. They may have closed since, or never been listed, and
 * the user may have forbidden to load the list.
 */
export const addOwnVSPs =
  <VSP extends { host: string }>(listed: readonly VSP[] | undefined): Command<(VSP | { host: string })[]> =>
  async (dispatch) => {
    const groups = await dispatch(getUnspentUnexpiredVspTickets());
    if (!groups || (!listed && groups.length === 0)) throw "INVALID_VSPS";
    const known = new Set(listed?.map(({ host }) => host));
    const own = groups.map(({ host }) => ({ host: new URL(host).host }));
    return [...(listed ?? []), ...own.filter(({ host }) => !known.has(host))];
  };
