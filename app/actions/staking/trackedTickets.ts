/*
 * Combines the daemon's list of tracked tickets with the numbers of the wallet accounts that own
 * their voting and commitment addresses, grouped by VSP host. Account numbers already in the store
 * are reused, so the daemon is asked about addresses just for tickets that are new there. The
 * result is passed on through `runRequest`.
 */
import { wallet } from "#app/bridge.ts";
import type { VSPTrackedTickets } from "#app/constants/records.ts";
import type { TrackedTickets } from "#app/reducers/vsp.ts";
import * as selectors from "#app/selectors/index.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { logFailure } from "../core/backgroundWork.ts";

type TrackedTicket = TrackedTickets[string]["tickets"][number];

/** Reads the tickets whose VSP fees the wallet daemon pays, with their voting accounts and paying accounts. */
export const getVSPTrackedTickets = (): Command => async (dispatch, getState) => {
  const service = selectors.requireWalletService(getState());
  // The key includes the host, so a ticket tracked at two VSPs has an entry for each.
  const known = new Map(
    Object.values(selectors.getVSPTrackedTickets(getState())).flatMap(({ host, tickets }) =>
      tickets.map((ticket) => [`${host} ${ticket.ticketHash}`, ticket]),
    ),
  );

  const withAccounts = async (host: string, ticket: VSPTrackedTickets["tickets"][number]): Promise<TrackedTicket> => {
    const before = known.get(`${host} ${ticket.ticketHash}`);
    if (before) {
      // The other fields come from the new answer; just the two account numbers are carried over.
      return { ...ticket, votingAccount: before.votingAccount, commitmentAccount: before.commitmentAccount };
    }
    const { accountNumber: votingAccount } = await wallet.validateAddress(service, ticket.votingAddress);
    const { accountNumber: commitmentAccount } = await wallet.validateAddress(service, ticket.commitmentAddress);
    return { ...ticket, votingAccount, commitmentAccount };
  };

  const reading = runRequest(dispatch, "GETVSPTRACKEDTICKETS", async () => {
    // Starts empty, so a host or ticket that the daemon no longer lists is dropped.
    const trackedTickets: Record<string, TrackedTickets[string]> = {};
    for (const { host, tickets } of await wallet.getVSPTrackedTickets(service)) {
      const own: TrackedTicket[] = [];
      // Looks up one ticket after another. If a lookup rejects, no partial list is returned.
      for (const ticket of tickets) own.push(await withAccounts(host, ticket));
      trackedTickets[host] = { host, tickets: own };
    }
    return { trackedTickets };
  });
  await logFailure(reading);
};
