/*
 * Draws the bottom of the wide sidebar: the total balance, which opens the list of accounts, and
 * below it the state of the chain. The list itself is drawn elsewhere, so pointer, focus, wheel
 * and arrow keys on the total are only passed on to the parent's callbacks. A running rescan
 * changes both halves: the total no longer opens or closes the list, and the progress replaces the
 * block, the peers and the settings link.
 */
import { useEffect, type WheelEvent } from "react";
import { RescanButton } from "#app/components/buttons/RescanButton/RescanButton.tsx";
import { RescanProgress } from "#app/components/indicators/RescanProgress/RescanProgress.tsx";
import { Balance } from "#app/components/shared/Balance/index.ts";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { LastBlockTime } from "./LastBlockTime/LastBlockTime.tsx";
import styles from "./MenuBottom.module.css";
import { SettingsIconLink } from "./SettingsIconLink/SettingsIconLink.tsx";
import { SpvIcon } from "./SpvIcon/SpvIcon.tsx";
import { useRescanFocus } from "./useRescanFocus.ts";

type Props = {
  isShowingAccounts: boolean;
  totalBalance: number;
  /**
   * Read only as a flag: any truthy value means that a rescan is running.
   */
  rescanRequest: unknown;
  rescanAttempt: () => void;
  /**
   * Until there is a height, meaning for null, undefined or 0, the rescan button, the block line,
   * the peers and the settings link all stay away.
   */
  currentBlockHeight?: number | null;
  lastBlockTimestamp?: number | null;
  onShowAccounts: () => void;
  onHideAccounts: () => void;
  isSPV: boolean;
  peersCount?: number | null;
  /**
   * Asks for deltaY alone, so that a key press can call it with a plain object in place of a real
   * wheel event.
   */
  onAccountsListWheel: (event: Pick<WheelEvent, "deltaY">) => void;
};

/**
 * The wheel distance that each arrow key stands for: ArrowDown scrolls like a deltaY of 20,
 * ArrowUp like -20. Any other key finds undefined here and does nothing.
 */
const ARROWS: Readonly<Record<string, number>> = { ArrowUp: -20, ArrowDown: 20 };

/** The lower part of the expanded menu: the total balance, and the wallet's synchronisation. */
export const MenuBarExpanded = ({
  isShowingAccounts,
  totalBalance,
  rescanRequest,
  rescanAttempt,
  currentBlockHeight,
  lastBlockTimestamp,
  onShowAccounts,
  onHideAccounts,
  isSPV,
  peersCount = 0,
  onAccountsListWheel,
}: Props) => {
  const rescanFocus = useRescanFocus(Boolean(rescanRequest));
  // Serves hover and focus alike, so the list also opens from the keyboard. With undefined, React
  // attaches no handler.
  const onEnter = rescanRequest ? undefined : onShowAccounts;
  const onLeave = rescanRequest ? undefined : onHideAccounts;
  // the pointer does not leave a total that disappears because the window becomes narrow
  useEffect(() => onHideAccounts, [onHideAccounts]);
  return (
    <div>
      <button
        type="button"
        aria-expanded={isShowingAccounts}
        className={styles.short}
        onMouseEnter={onEnter}
        onMouseLeave={onLeave}
        onFocus={onEnter}
        onBlur={onLeave}
        onWheel={onAccountsListWheel}
        onKeyDown={({ key }) => ARROWS[key] && onAccountsListWheel({ deltaY: ARROWS[key] })}
      >
        <span className={classNames(styles.shortSeparator, isShowingAccounts && styles.showAccounts)} />
        <span>
          <T id="sidebar.totalBalance" m="Total Balance" />:
        </span>
        <span className={styles.shortValue}>
          <Balance amount={totalBalance} />
        </span>
      </button>
      <div className={styles.bottomBar} {...rescanFocus}>
        <SpvIcon isSPV={isSPV} />
        {Boolean(rescanRequest) && <RescanProgress />}
        {!rescanRequest && Boolean(currentBlockHeight) && (
          <>
            <RescanButton rescanRequest={rescanRequest} rescanAttempt={rescanAttempt} />
            <div className={styles.bottomBarContent}>
              <div className={styles.latestBlockWithPeers}>
                <div className={styles.latestBlock}>
                  <T id="sidebar.latestBlock" m="Block" />
                  {"\u00a0"}
                  <span className={styles.latestBlockNumber}>{currentBlockHeight}</span>
                  <span>
                    <LastBlockTime lastBlockTimestamp={lastBlockTimestamp} />
                  </span>
                </div>
                <div className={styles.peersCount}>
                  <T id="sidebar.connectedTo" m="Connected to" />
                  {"\u00a0"}
                  <span className={styles.peersCountValue}>
                    {peersCount}
                    {"\u00a0"}
                    {peersCount === 1 ? <T id="sidebar.peerCount" m="peer" /> : <T id="sidebar.peersCount" m="peers" />}
                  </span>
                </div>
              </div>
              <SettingsIconLink />
            </div>
          </>
        )}
      </div>
    </div>
  );
};
