import { wallet } from "#app/bridge.ts";
import { THEME } from "#app/constants/config.ts";
import { startThemeName } from "#app/style/startTheme.ts";
import { useSavedSettings } from "../helpers/index.ts";
import { GeneralSettings, type GeneralSettingsStyles } from "./GeneralSettings.tsx";

type Props = GeneralSettingsStyles & {
  /** Switches the page to another theme at once. */
  setThemeName: (name: string) => void;
};

/** How the application looks and behaves. Every change is saved as it is made. */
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
