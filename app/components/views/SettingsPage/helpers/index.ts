/** The components of the settings tabs. */
export { Box } from "./Box/Box.tsx";
export { type Choice, ChoiceSetting } from "./ChoiceSetting/ChoiceSetting.tsx";
export { ConfirmRestartModal } from "./ConfirmRestartModal/ConfirmRestartModal.tsx";
export type { EditedSettings } from "./editedSettings.ts";
export { Group } from "./Group/Group.tsx";
export { Label } from "./Label/Label.tsx";
export { SettingsInputWrapper } from "./SettingsInputWrapper/SettingsInputWrapper.tsx";
export { useSavedSettings } from "./useSavedSettings.ts";
export { Wrapper } from "./Wrapper/Wrapper.tsx";
