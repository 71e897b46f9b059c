import type { SettingsRecord } from "#app/reducers/settings.ts";

/** What every group of settings works on: the edited copy, and how to change it. */
export type EditedSettings = {
  tempSettings: SettingsRecord;
  onChangeTempSettings: (changes: Partial<SettingsRecord>) => void;
};
