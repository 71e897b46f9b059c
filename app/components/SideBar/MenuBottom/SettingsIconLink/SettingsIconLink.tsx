/*
 * Draws the gear-style link to the settings page as an icon without text, so the tooltip shows the
 * translated name while the fixed aria-label names the link for screen readers.
 */
import { Link } from "react-router";
import { Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./SettingsIconLink.module.css";

export const SettingsIconLink = ({ className }: { className?: string }) => (
  <Tooltip content={<T id="sidebar.settings" m="Settings" />} contentClassName={styles.tooltipContent}>
    <Link to="/settings" aria-label="settings" className={className}>
      <span className={styles.settingsIcon} />
    </Link>
  </Tooltip>
);
