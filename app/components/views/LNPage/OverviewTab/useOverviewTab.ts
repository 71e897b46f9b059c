/*
 * Gathers the data of the overview: the page's own state, the network, the recent activity and the
 * totals of the channels. On mounting it asks for the network info if the store has none, and a
 * moment later for fresh balances.
 */
import { useEffect, useMemo } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { getNetworkInfo, goToChannelsTab } from "#app/actions/LNActions.ts";
import { useMountEffect } from "#app/hooks/index.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { useLNPage } from "../hooks/useLNPage.ts";
import { recentActivity } from "./recentActivity.ts";

/** A node that has just started reports its balance with a delay. */
const BALANCES_DELAY_MS = 1000;

export const useOverviewTab = () => {
  const dispatch = useDispatch();
  const page = useLNPage();
  const { channels, pendingChannels, closedChannels, transactions, invoices, payments, updateWalletBalances } = page;
  const network = useSelector(selectors.lnNetwork);

  useMountEffect(() => {
    if (!network) runInBackground(dispatch(getNetworkInfo()));
  });
  // Leaving the tab within the delay cancels the request, and so does a new
  // `updateWalletBalances`, which starts the wait again.
  useEffect(() => {
    const timer = setTimeout(() => runInBackground(updateWalletBalances()), BALANCES_DELAY_MS);
    return () => clearTimeout(timer);
  }, [updateWalletBalances]);

  // `recentActivity` keeps the first channel for a hash, so this order matters. The memo keeps the
  // array's identity, without which the activity would be computed at each render.
  const all = useMemo(
    () => [...pendingChannels, ...channels, ...closedChannels],
    [pendingChannels, channels, closedChannels],
  );
  // Count and capacity cover `channels` alone, not the pending or closed ones, and are both 0
  // without any.
  return {
    ...page,
    network,
    allChannels: all,
    recentActivity: useMemo(
      () => recentActivity({ channels: all, transactions, invoices, payments }),
      [all, transactions, invoices, payments],
    ),
    channelsCount: channels.length,
    channelsCapacity: channels.reduce((sum, { capacity }) => sum + capacity, 0),
    /** Opens the form for a new channel with the node. */
    onNodeSelected: (node: string) => {
      // delayed, so that the search dialog closes first
      if (node.trim()) setTimeout(() => dispatch(goToChannelsTab(node.trim())), 1);
    },
  };
};
