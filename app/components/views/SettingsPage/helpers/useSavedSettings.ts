import { useEffect, useEffectEvent } from "react";
import { useSettings } from "#app/hooks/index.ts";
import type { SettingsRecord } from "#app/reducers/settings.ts";

/**
 * The settings, with each edit saved immediately. Edits that need a restart are handled by the tab that confirms them.
 */
export const useSavedSettings = (beforeSave?: (edited: SettingsRecord) => void) => {
  const settings = useSettings();
  const { tempSettings, areSettingsDirty, needNetworkReset, onSaveSettings } = settings;
  const save = useEffectEvent(() => {
    if (!areSettingsDirty || needNetworkReset) return;
    beforeSave?.(tempSettings);
    void onSaveSettings(tempSettings);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after each edit
  useEffect(() => save(), [areSettingsDirty, needNetworkReset, tempSettings]);
  return settings;
};
