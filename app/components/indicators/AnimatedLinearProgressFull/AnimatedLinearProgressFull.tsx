/*
 * Shows what the start is doing: a bar, the running step in words, a log line and the button that
 * fits the moment. All figures come from one call of `useStartProgress`, whose result is spread
 * into `Download` and `WalletStep`; each of these picks what it needs. The callbacks for the
 * wallet are collected in `actions` and reach `Action` only when a wallet is selected. Before
 * that, the only possible button is the one that gives up the node.
 */
import { type ReactNode, useEffect, useRef, useState } from "react";
import { useIntl } from "react-intl";
import { KeyBlueButton } from "#app/components/buttons/KeyBlueButton/KeyBlueButton.tsx";
import { SlateGrayButton } from "#app/components/buttons/SlateGrayButton/SlateGrayButton.tsx";
import { isFocusFree } from "#app/components/layout/Step/Step.tsx";
import { AutoWalletLaunchingModal } from "#app/components/modals/AutoWalletLaunchingModal/AutoWalletLaunchingModal.tsx";
import { FormattedRelative } from "#app/components/shared/FormattedRelative/index.ts";
import { classNames, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./AnimatedLinearProgressFull.module.css";
import { useStartProgress } from "./useStartProgress.ts";

type Props = {
  /** The name of the running step. */
  text?: ReactNode;
  /** Classes for the animation: always, and while there is no progress yet. */
  animationType?: string;
  initialAnimationType?: string;
  /** The block from which the node's download started. */
  min?: number;
  /**
   * Only tested for being truthy; its content is not displayed here. It replaces the inline width
   * of the bar by the error class.
   */
  error?: unknown;
  /**
   * Turns off the reading of log lines; the name of the step and the progress texts stay.
   */
  hideTextBlock?: boolean;
  /** Cancels a step that may wait for the full node for ever. */
  onGiveUpNode?: () => void;
};

/**
 * What can be done with a selected wallet. Every callback is optional, and a click without one
 * does nothing.
 */
type Actions = {
  /** The wallet has synchronised and can be opened. */
  isWalletSynced?: boolean;
  onCancelLoadingWallet?: () => void;
  /**
   * Called when the question about automatic opening is dismissed: the wallet opens all the same,
   * without a saved choice.
   */
  onContinueOpeningWallet?: () => void;
  /**
   * Called with the answer to the question about automatic opening.
   */
  onSaveAndContinueOpeningWallet?: (autoOpen: boolean) => void;
};

/**
 * Taken from the hook, so that a field added there is available to the parts below without another
 * declaration.
 */
type Progress = ReturnType<typeof useStartProgress>;

/**
 * The estimate is in seconds and `Date` counts milliseconds: 90 becomes a time 90,000 ms from now.
 * The check is for a number, not for a truthy value, so that an estimate of 0 is still displayed.
 */
const Download = ({ getCurrentBlockCount, getNeededBlocks, getEstimatedTimeLeft }: Progress) => (
  <div className={styles.loaderBarEstimation}>
    <T id="getStarted.chainLoading.syncEstimation" m="Blockchain download estimated complete: " />
    <span className={styles.bold}>
      {typeof getEstimatedTimeLeft === "number" && (
        <>
          <FormattedRelative value={new Date(Date.now() + getEstimatedTimeLeft * 1000)} />{" "}
        </>
      )}
      ({getCurrentBlockCount} / {getNeededBlocks})
    </span>
  </div>
);

/** The wallet's own current step. */
const WalletStep = (progress: Progress) => {
  // The cases below are tried in order and the first that applies is shown: rescan, start of the
  // services, then age of the headers.
  const { selectedWallet, synced, syncFetchHeadersLastHeaderTime: headerTime } = progress;
  const { rescanStartBlock, rescanCurrentBlock, rescanEndBlock } = progress;
  // A current block of 0 or none counts as not started, and the next case gets its turn. The
  // displayed block is never below the start: with a start of 500 and a current block of 300 it
  // says 500.
  if (progress.syncRescanAttempt && rescanCurrentBlock) {
    return (
      <div className={styles.loaderBarEstimation}>
        <T
          id="getStarted.walletRescan.progress"
          m="Rescan Progress ({rescanCurrentBlock} / {rescanEndBlock})"
          values={{ rescanCurrentBlock: Math.max(rescanCurrentBlock, rescanStartBlock ?? 0), rescanEndBlock }}
        />
      </div>
    );
  }
  if (progress.startWalletServiceAttempt) {
    return (
      <div className={styles.loaderBarEstimation}>
        <T id="getStarted.startwalletservice" m="Start wallet services" />
      </div>
    );
  }
  // The age of the last header only matters for a chosen wallet that is still synchronising, and
  // only once a header has been fetched.
  if (!selectedWallet || synced || !headerTime) return null;
  return (
    <div className={styles.loaderBarEstimation}>
      <T id="getStarted.chainLoading.headerTime" m="Time from last fetched header: " />
      <span className={styles.bold}>
        <FormattedRelative value={headerTime} />
      </span>
    </div>
  );
};

/**
 * The wrapper around `onClick` keeps the click event from the callback and tolerates a missing
 * one.
 */
const CancelButton = ({ onClick }: { onClick?: () => void }) => (
  <SlateGrayButton className={styles.cancelLoadingButton} onClick={() => onClick?.()}>
    <T id="getstarted.cancelLoading" m="Cancel Loading" />
  </SlateGrayButton>
);

/**
 * The button is reached through a span around it, by searching the DOM, so this relies on
 * `KeyBlueButton` rendering a real `button` element.
 */
const OpenButton = ({ onClick }: { onClick: () => void }) => {
  const place = useRef<HTMLSpanElement>(null);
  // Runs once, when the button appears. With the empty list of dependencies, later renders caused
  // by new progress cannot take the focus from something the user has moved to.
  useEffect(() => {
    // focused, so that the user can continue with one key
    if (isFocusFree()) place.current?.querySelector("button")?.focus();
  }, []);
  return (
    <span ref={place}>
      <KeyBlueButton className={styles.openWalletButton} onClick={onClick}>
        <T id="getstarted.openWallet" m="Open Wallet" />
      </KeyBlueButton>
    </span>
  );
};

/** Opens the synchronised wallet, or cancels the one that is loading, at any step. */
const Action = ({
  isWalletSynced,
  onCancelLoadingWallet,
  onContinueOpeningWallet,
  onSaveAndContinueOpeningWallet,
}: Actions) => {
  // A click on the open button does not open the wallet yet; it only shows the question.
  const [isAsking, setAsking] = useState(false);
  if (isWalletSynced) {
    // Both ways out of the question go on to open the wallet: submitting passes the answer along,
    // cancelling calls the callback without one. Neither resets `isAsking`, so the question stays
    // until this part is unmounted or `isWalletSynced` turns false.
    return (
      <>
        <OpenButton onClick={() => setAsking(true)} />
        <AutoWalletLaunchingModal
          show={isAsking}
          onSubmit={(autoOpen) => onSaveAndContinueOpeningWallet?.(autoOpen)}
          onCancelModal={() => onContinueOpeningWallet?.()}
        />
      </>
    );
  }
  return <CancelButton onClick={onCancelLoadingWallet} />;
};

/**
 * The bar at the bottom of the start screens: shows the running step and its progress, and opens the synchronised
 * wallet.
 */
export const AnimatedLinearProgressFull = ({
  text,
  animationType,
  initialAnimationType,
  min = 0,
  error,
  hideTextBlock,
  onGiveUpNode,
  ...actions
}: Props & Actions) => {
  const { formatMessage } = useIntl();
  // `min` matters for the node's blocks only; the rescan and the headers have their own starting
  // points.
  const progress = useStartProgress(min, !hideTextBlock);
  const { percent, selectedWallet, isSPV, isDaemonSynced, logLine } = progress;
  // Exactly 0 means that nothing is known or nothing has been done yet. The bar is then left out
  // and the icon gets its initial classes. At 0.3 the bar is already there, though the rounded
  // value for screen readers is still 0.
  const isAtStart = percent === 0;
  return (
    <div className={styles.linearProgress}>
      {!isAtStart && (
        <div
          className={classNames(styles.linearProgressBar, error && styles.error)}
          style={error ? undefined : { width: `${percent}%` }}
          role="progressbar"
          aria-label={formatMessage({ id: "loaderBar.progress", defaultMessage: "Progress" })}
          aria-valuenow={Math.round(percent)}
        />
      )}
      {selectedWallet && <Action {...actions} />}
      {!selectedWallet && onGiveUpNode && <CancelButton onClick={onGiveUpNode} />}
      <div className={styles.text}>
        <div className={styles.linearProgressText} role="status">
          {selectedWallet && `${selectedWallet.value.wallet} - `}
          {text}
        </div>
        {!isDaemonSynced && Boolean(progress.getCurrentBlockCount) && <Download {...progress} />}
        <WalletStep {...progress} />
        {logLine && <div className={classNames(styles.lastLogLines, "mono")}>{logLine}</div>}
      </div>
      <div className={styles.icons}>
        {isSPV && (
          <Tooltip content={<T id="getstarted.spvMode" m="SPV Mode" />}>
            <div className={styles.spvIcon} />
          </Tooltip>
        )}
        <div
          className={classNames(
            styles.icon,
            animationType,
            isAtStart && initialAnimationType,
            isAtStart && styles.initial,
          )}
        />
      </div>
    </div>
  );
};
