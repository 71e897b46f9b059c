/*
 * Draws the head of the sidebar: the button that changes its width, the logo of the network in
 * use, and icons for a watch-only wallet and for work in progress. The width itself belongs to the
 * parent, which is told of a click through one of two callbacks.
 */
import { memo } from "react";
import { Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./Logo.module.css";

type Props = {
  /**
   * Matters only in the expanded sidebar, since the collapsed one draws no logo image; there the
   * button takes over the label "Logo".
   */
  isTestNet: boolean;
  expandSideBar: boolean;
  onReduceSideBar: () => void;
  onExpandSideBar: () => void;
  isWatchingOnly: boolean;
  /** Something is running that needs the application open. */
  getRunningIndicator: boolean;
};

/**
 * Names every feature that may be running, because the flag does not tell which one is. The line
 * breaks and the indentation are part of the string and count on HTML to collapse them.
 */
const runningMessage = `One or more of the following Quelmont features is running in
              the background: Privacy Mixer, Ticket Auto Buyer, Purchase Ticket
              Attempt`;

/**
 * Memoised, so the callbacks should keep their identity between the parent's renders; a new
 * function each time would draw it again.
 */
export const Logo = memo((props: Props) => {
  const { isTestNet, expandSideBar, onReduceSideBar, onExpandSideBar, isWatchingOnly, getRunningIndicator } = props;
  return (
    <div className={expandSideBar ? styles.logo : styles.reducedLogo}>
      {/* a single button for expanding and collapsing, so that it keeps the focus */}
      <button
        type="button"
        aria-label={expandSideBar ? "Reduce sidebar" : "Logo"}
        className={expandSideBar ? styles.reducedArrow : styles.hamburger}
        onClick={expandSideBar ? onReduceSideBar : onExpandSideBar}
      />
      {expandSideBar && <div role="img" aria-label="Logo" className={isTestNet ? styles.testnet : styles.mainnet} />}
      {isWatchingOnly && (
        <Tooltip
          placement="bottom"
          content={<T id="sidebar.isWatchingOnlyTooltip" m="This is a watch-only wallet with limited functionality." />}
        >
          <span className={styles.watchOnlyIcon} />
        </Tooltip>
      )}
      {getRunningIndicator && (
        <Tooltip
          placement="bottom"
          contentClassName={styles.backgroundJobTooltip}
          content={<T id="sidebar.mixer.running" m={runningMessage} />}
        >
          <span className={styles.mixerOn} />
        </Tooltip>
      )}
    </div>
  );
});
