/*
 * Draws the counterpart of `RescanButton`: given the same `rescanRequest`, exactly one of the two
 * is enabled. The callback is wrapped so that it doesn't receive the click event.
 */
import { Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./RescanButton.module.css";

type Props = { rescanRequest: unknown; rescanCancel: () => void };

export const RescanCancelButton = ({ rescanRequest, rescanCancel }: Props) => (
  <Tooltip content={<T id="sidebar.rescanCancelBtn.tip" m="Cancel rescan" />} disabled={!rescanRequest}>
    <button
      type="button"
      className={styles.cancel}
      aria-label="Cancel rescan"
      disabled={!rescanRequest}
      onClick={() => rescanCancel()}
    />
  </Tooltip>
);
