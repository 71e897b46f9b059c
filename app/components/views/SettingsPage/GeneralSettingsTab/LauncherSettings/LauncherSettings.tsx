/*
 * Draws one checkbox for launching the wallet automatically. The handler takes no value from the
 * checkbox but sends the opposite of the one in tempSettings, so a click while it is false sends
 * true.
 */
import { Checkbox } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Box, type EditedSettings } from "../../helpers/index.ts";
import styles from "./LauncherSettings.module.css";

export const LauncherSettings = ({ tempSettings, onChangeTempSettings }: EditedSettings) => (
  <Box>
    <Checkbox
      id="autostart"
      className={styles.checkbox}
      label={<T id="launcherSettings.checkboxLabel" m="Launch wallet immediately after loading completes" />}
      description={<T id="launcherSettings.checkboxDesc" m="Open wallet automatically" />}
      checked={tempSettings.autoWalletLaunching}
      onChange={() => onChangeTempSettings({ autoWalletLaunching: !tempSettings.autoWalletLaunching })}
    />
  </Box>
);
