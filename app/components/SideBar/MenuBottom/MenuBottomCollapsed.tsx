/*
 * Draws the bottom of the narrow sidebar as icons: the SPV state, the rescan controls and the link
 * to the settings. A running rescan adds the cancel button.
 */
import { RescanButton } from "#app/components/buttons/RescanButton/RescanButton.tsx";
import { RescanCancelButton } from "#app/components/buttons/RescanButton/RescanCancelButton.tsx";
import styles from "./MenuBottom.module.css";
import { SettingsIconLink } from "./SettingsIconLink/SettingsIconLink.tsx";
import { SpvIcon } from "./SpvIcon/SpvIcon.tsx";
import { useRescanFocus } from "./useRescanFocus.ts";

type Props = {
  /**
   * Only its presence counts here: any truthy value means that a rescan is running.
   */
  rescanRequest: unknown;
  rescanAttempt: () => void;
  rescanCancel: () => void;
  sidebarOnBottom: boolean;
  isSPV: boolean;
};

export const MenuBottomCollapsed = ({ rescanRequest, rescanAttempt, rescanCancel, sidebarOnBottom, isSPV }: Props) => {
  // Called before the early return for a sidebar at the bottom, since React needs the same hooks
  // in the same order on every render.
  const rescanFocus = useRescanFocus(Boolean(rescanRequest));
  return sidebarOnBottom ? null : (
    <div className={styles.bottomBarCollapsed}>
      <SpvIcon isSPV={isSPV} />
      <div className={styles.rescanButtonAreaCollapsed} {...rescanFocus}>
        <RescanButton rescanRequest={rescanRequest} rescanAttempt={rescanAttempt} />
        {Boolean(rescanRequest) && <RescanCancelButton rescanRequest={rescanRequest} rescanCancel={rescanCancel} />}
      </div>
      <SettingsIconLink className={styles.settingsLinkCollapsed} />
    </div>
  );
};
