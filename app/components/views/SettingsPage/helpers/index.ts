/** The pieces that the settings tabs are laid out with. */
export { Box } from "./Box/Box.tsx";
export { ConfirmRestartModal } from "./ConfirmRestartModal/ConfirmRestartModal.tsx";
export { Group } from "./Group/Group.tsx";
export { Label } from "./Label/Label.tsx";
export { useSavedSettings } from "./useSavedSettings.ts";
export { Wrapper } from "./Wrapper/Wrapper.tsx";
