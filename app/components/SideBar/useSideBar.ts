/*
 * Gathers what SideBar needs from the store and adds the one piece of local state, whether the
 * list of accounts is open. The ref connects two components: AccountsList attaches it to its
 * element, and the wheel handler, used over the total balance, scrolls that element. The callbacks
 * are memoised, so they stay the same between renders.
 */
import { useCallback, useRef, useState, type WheelEvent } from "react";
import { expandSideBar, reduceSideBar } from "#app/actions/SidebarActions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

export const useSideBar = () => {
  const dispatch = useDispatch();
  // Kept here rather than in the expanded bottom part, because the list of accounts is drawn
  // elsewhere in the bar.
  const [isShowingAccounts, setShowingAccounts] = useState(false);
  const accountsListRef = useRef<HTMLDivElement>(null);
  return {
    isTestNet: useSelector(selectors.isTestNet),
    balances: useSelector(selectors.balances),
    mixedAccount: useSelector(selectors.getMixedAccount),
    changeAccount: useSelector(selectors.getChangeAccount),
    currentBlockHeight: useSelector(selectors.currentBlockHeight),
    lastBlockTimestamp: useSelector(selectors.lastBlockTimestamp),
    totalBalance: useSelector(selectors.totalBalance),
    expandSideBar: useSelector(selectors.expandSideBar),
    isWatchingOnly: useSelector(selectors.isWatchingOnly),
    sidebarOnBottom: useSelector(selectors.sidebarOnBottom),
    getRunningIndicator: Boolean(useSelector(selectors.getRunningIndicator)),
    rescanRequest: useSelector(selectors.rescanRequest),
    isSPV: useSelector(selectors.isSPV),
    peersCount: useSelector(selectors.getPeersCount),
    uiAnimations: useSelector(selectors.uiAnimations),
    isShowingAccounts,
    onShowAccounts: useCallback(() => setShowingAccounts(true), []),
    onHideAccounts: useCallback(() => setShowingAccounts(false), []),
    onExpandSideBar: useCallback(() => dispatch(expandSideBar()), [dispatch]),
    onReduceSideBar: useCallback(() => dispatch(reduceSideBar()), [dispatch]),
    accountsListRef,
    /** Scrolls the list of accounts while the mouse is over the total balance below it. */
    onAccountsListWheel: useCallback(({ deltaY }: Pick<WheelEvent, "deltaY">) => {
      // A wheel step of 100 scrolls the list by 200 pixels; without a mounted list nothing
      // happens.
      accountsListRef.current?.scrollBy({ top: 2 * deltaY, behavior: "smooth" });
    }, []),
  };
};
