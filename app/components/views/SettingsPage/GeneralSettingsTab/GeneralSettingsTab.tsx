import { wallet } from "#app/bridge.ts";
import { THEME } from "#app/constants/config.ts";
import { startThemeName } from "#app/style/startTheme.ts";
import { useSavedSettings } from "../helpers/index.ts";
import { GeneralSettings, type GeneralSettingsStyles } from "./GeneralSettings.tsx";

type Props = GeneralSettingsStyles & {
  /** Applies another theme at once. */
  setThemeName: (name: string) => void;
};

/** The settings for appearance and behaviour. Every change is saved immediately. */
export const GeneralSettingsTab = ({ setThemeName, ...styles }: Props) => {
  const settings = useSavedSettings(({ theme }) => {
    if (wallet.getGlobalCfg().get(THEME) !== theme) setThemeName(startThemeName(theme));
  });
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
