/*
 * Connects the general settings to the store and keeps the theme of the page in step with the
 * stored one.
 */
import { useEffect } from "react";
import { useSelector } from "#app/store/react.ts";
import { startThemeName } from "#app/style/startTheme.ts";
import { useSavedSettings } from "../helpers/index.ts";
import { GeneralSettings, type GeneralSettingsStyles } from "./GeneralSettings.tsx";

type Props = GeneralSettingsStyles & {
  /** Applies a theme to the page. */
  setThemeName: (name: string) => void;
};

/** The settings for appearance and behaviour. Every change is saved immediately. */
export const GeneralSettingsTab = ({ setThemeName, ...styles }: Props) => {
  const settings = useSavedSettings();
  // Read from currentSettings and not from tempSettings, so the page follows the settings in
  // force.
  const theme = useSelector(({ settings }) => startThemeName(settings.currentSettings.theme));
  // Also runs on mount. A setThemeName that is a new function in each render would make it run
  // each time.
  useEffect(() => setThemeName(theme), [theme, setThemeName]);
  return (
    <GeneralSettings
      {...styles}
      tempSettings={settings.tempSettings}
      onChangeTempSettings={settings.onChangeTempSettings}
      currencies={settings.currencies}
      locales={settings.locales}
      walletReady={settings.walletReady}
    />
  );
};
