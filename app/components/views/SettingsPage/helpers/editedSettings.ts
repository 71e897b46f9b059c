import type { SettingsRecord } from "#app/reducers/settings.ts";

/** The properties of every group of settings: the edited copy, and a function that changes it. */
export type EditedSettings = {
  tempSettings: SettingsRecord;
  onChangeTempSettings: (changes: Partial<SettingsRecord>) => void;
};
