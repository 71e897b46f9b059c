/*
 * Draws the button that asks the caller to rescan from height 0, the start of the chain. It holds
 * no state: `rescanRequest` alone decides whether the button and its tooltip are disabled and the
 * syncing class is set.
 */
import { classNames, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./RescanButton.module.css";

export const rescanBtnMessage =
  "Initiate a transaction rescan.\n\nRescanning may help resolve some balance errors.\n\nNote: This scans the entire blockchain for transactions,\nbut does not re-download it.";

/**
 * Just the truthiness of `rescanRequest` counts: null leaves the button enabled, an empty object
 * disables it.
 */
type Props = { /** Truthy while a rescan runs. */ rescanRequest: unknown; rescanAttempt: (height: number) => void };

export const RescanButton = ({ rescanRequest, rescanAttempt }: Props) => (
  <Tooltip
    placement="right"
    content={<T id="sidebar.rescanBtn.tip" m={rescanBtnMessage} />}
    contentClassName={styles.tooltip}
    disabled={Boolean(rescanRequest)}
  >
    <button
      type="button"
      className={classNames(styles.rescan, rescanRequest && styles.syncing)}
      aria-label="Rescan"
      disabled={Boolean(rescanRequest)}
      onClick={() => rescanAttempt(0)}
    />
  </Tooltip>
);
