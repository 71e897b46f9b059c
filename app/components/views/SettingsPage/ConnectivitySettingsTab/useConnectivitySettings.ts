import { useEffect, useEffectEvent, useState } from "react";
import { useSettings } from "#app/hooks/index.ts";

/** Saves each edit at once, except for one that needs a restart, which has to be confirmed first. */
export const useConnectivitySettings = () => {
  const { tempSettings, areSettingsDirty, needNetworkReset, ...settings } = useSettings();
  const [isAsking, setAsking] = useState(false);

  const follow = useEffectEvent(() => {
    setAsking(areSettingsDirty && needNetworkReset);
    if (areSettingsDirty && !needNetworkReset) void settings.onSaveSettings(tempSettings);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after each edit
  useEffect(() => follow(), [areSettingsDirty, needNetworkReset, tempSettings]);

  const leave = useEffectEvent(() => {
    // discards an unconfirmed edit, which another tab would otherwise save
    if (isAsking) settings.resetSettingsState();
  });
  useEffect(() => () => leave(), []);

  return {
    tempSettings,
    onChangeTempSettings: settings.onChangeTempSettings,
    showConfirmModal: isAsking,
    onSaveSettings: () => {
      setAsking(false);
      void settings.onSaveSettings(tempSettings);
    },
    onCancelConfirmModal: () => {
      setAsking(false);
      settings.resetSettingsState();
    },
  };
};
