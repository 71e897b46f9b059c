import { useEffect, useEffectEvent } from "react";
import { useSettings } from "#app/hooks/index.ts";
import type { SettingsRecord } from "#app/reducers/settings.ts";

/** The settings, each edit saved as it is made. One that would start everything anew is left to those who ask first. */
export const useSavedSettings = (beforeSave?: (edited: SettingsRecord) => void) => {
  const settings = useSettings();
  const { tempSettings, areSettingsDirty, needNetworkReset, onSaveSettings } = settings;
  const save = useEffectEvent(() => {
    if (!areSettingsDirty || needNetworkReset) return;
    beforeSave?.(tempSettings);
    void onSaveSettings(tempSettings);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: these tell of an edit
  useEffect(() => save(), [areSettingsDirty, needNetworkReset, tempSettings]);
  return settings;
};
