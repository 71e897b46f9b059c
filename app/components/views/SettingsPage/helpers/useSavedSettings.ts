import { useEffect, useEffectEvent } from "react";
import { useSettings } from "#app/hooks/index.ts";

/**
 * The settings, with each edit saved immediately. Edits that need a restart are handled by the tab that confirms them.
 */
export const useSavedSettings = () => {
  const settings = useSettings();
  const { tempSettings, areSettingsDirty, needNetworkReset, onSaveSettings } = settings;
  const save = useEffectEvent(() => {
    if (areSettingsDirty && !needNetworkReset) void onSaveSettings(tempSettings);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after each edit
  useEffect(() => save(), [areSettingsDirty, needNetworkReset, tempSettings]);
  return settings;
};
