/*
 * Shows whether the wallet runs in SPV mode: isSPV picks the tooltip's text, and a false value
 * also adds the "off" style to the icon.
 */
import { classNames, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./SpvIcon.module.css";

export const SpvIcon = ({ isSPV }: { isSPV: boolean }) => (
  <Tooltip
    placement="right"
    className={styles.tooltip}
    content={isSPV ? <T id="sidebar.spvMode" m="SPV Mode" /> : <T id="sidebar.spvDisabled" m="SPV disabled" />}
  >
    <span className={classNames(styles.spvIcon, !isSPV && styles.off)} />
  </Tooltip>
);
