import { useEffect, useEffectEvent } from "react";
import { wallet } from "#app/bridge.ts";
import { THEME } from "#app/constants/config.ts";
import { useSettings } from "#app/hooks/index.ts";
import { startThemeName } from "#app/index/themes.ts";
import { GeneralSettings, type GeneralSettingsStyles } from "./GeneralSettings.tsx";

type Props = GeneralSettingsStyles & {
  /** Switches the page to another theme at once. */
  setThemeName: (name: string) => void;
};

/** How the application looks and behaves. Every change is saved as it is made. */
export const GeneralSettingsTab = ({ setThemeName, ...styles }: Props) => {
  const { tempSettings, onChangeTempSettings, onSaveSettings, areSettingsDirty, ...settings } = useSettings();
  const save = useEffectEvent(() => {
    if (!areSettingsDirty) return;
    if (wallet.getGlobalCfg().get(THEME) !== tempSettings.theme) setThemeName(startThemeName(tempSettings.theme));
    void onSaveSettings(tempSettings);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each edit is saved
  useEffect(() => save(), [areSettingsDirty, tempSettings]);
  return (
    <GeneralSettings
      {...styles}
      tempSettings={tempSettings}
      onChangeTempSettings={onChangeTempSettings}
      currencies={settings.currencies}
      locales={settings.locales}
      walletReady={settings.walletReady}
    />
  );
};
