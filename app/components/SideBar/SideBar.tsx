/** The side bar of an open wallet: links to its areas, its accounts, and its synchronisation. */
import { LinearProgressSmall } from "#app/components/indicators/LinearProgress/LinearProgressSmall.tsx";
import { classNames } from "#app/du-do/index.ts";
import { useRescan } from "#app/hooks/index.ts";
import { AccountsList } from "./AccountsList/AccountsList.tsx";
import { Logo } from "./Logo/Logo.tsx";
import { MenuBottomCollapsed } from "./MenuBottom/MenuBottomCollapsed.tsx";
import { MenuBarExpanded } from "./MenuBottom/MenuBottomExpanded.tsx";
import { MenuLinks } from "./MenuLinks/MenuLinks.tsx";
import styles from "./SideBar.module.css";
import { useSideBar } from "./useSideBar.ts";

/**
 * Takes its data from useSideBar and useRescan and passes it down; only MenuLinks reads the store
 * for itself. The style for the lower edge applies only while the bar is reduced, so an expanded
 * bar looks the same in both settings. The progress bar exists only during a rescan, and an end
 * block of 0 gives 0 instead of a division by zero.
 */
export const SideBar = () => {
  // The object is new on every render, but the callbacks in it keep their identity.
  const side = useSideBar();
  // isShowingAccounts links two siblings: hovering the total in MenuBarExpanded sets it, and
  // AccountsList and the main area's style follow it.
  const { expandSideBar, sidebarOnBottom, rescanRequest, isShowingAccounts, isSPV } = side;
  // rescanCancel is handed only to the collapsed bottom part; the expanded one gets no such
  // callback from here.
  const { rescanCurrentBlock, rescanEndBlock, rescanAttempt, rescanCancel } = useRescan();
  return (
    <aside
      className={classNames(
        styles.sidebar,
        side.uiAnimations && styles.animated,
        !expandSideBar && styles.sidebarReduced,
        !expandSideBar && sidebarOnBottom && styles.sidebarOnBottom,
      )}
    >
      <Logo
        isTestNet={side.isTestNet}
        expandSideBar={expandSideBar}
        onReduceSideBar={side.onReduceSideBar}
        onExpandSideBar={side.onExpandSideBar}
        isWatchingOnly={side.isWatchingOnly}
        getRunningIndicator={side.getRunningIndicator}
      />
      <div className={classNames(styles.sidebarMain, isShowingAccounts && styles.isShowingAccounts)}>
        <MenuLinks />
        <AccountsList
          isShowingAccounts={isShowingAccounts}
          balances={side.balances}
          mixedAccount={side.mixedAccount}
          changeAccount={side.changeAccount}
          accountsListRef={side.accountsListRef}
        />
      </div>
      {rescanRequest && (
        <div className={styles.rescanProgressIndicator}>
          <LinearProgressSmall
            min={0}
            max={1}
            value={rescanEndBlock ? rescanCurrentBlock / rescanEndBlock : 0}
            className={styles.linearProgressSmall}
            barClassName={styles.linearProgressSmallBar}
            ariaLabel="Rescan"
          />
        </div>
      )}
      {expandSideBar ? (
        <MenuBarExpanded
          isShowingAccounts={isShowingAccounts}
          totalBalance={side.totalBalance}
          rescanRequest={rescanRequest}
          rescanAttempt={rescanAttempt}
          currentBlockHeight={side.currentBlockHeight}
          lastBlockTimestamp={side.lastBlockTimestamp}
          onShowAccounts={side.onShowAccounts}
          onHideAccounts={side.onHideAccounts}
          isSPV={isSPV}
          peersCount={side.peersCount}
          onAccountsListWheel={side.onAccountsListWheel}
        />
      ) : (
        <MenuBottomCollapsed
          rescanRequest={rescanRequest}
          rescanAttempt={rescanAttempt}
          rescanCancel={rescanCancel}
          sidebarOnBottom={sidebarOnBottom}
          isSPV={isSPV}
        />
      )}
    </aside>
  );
};
