/** Every button that screens use. */
export { Button, type ButtonProps } from "./Button/Button.tsx";
export { CloseButton } from "./CloseButton/CloseButton.tsx";
export { CopyToClipboardButton } from "./CopyToClipboardButton/CopyToClipboardButton.tsx";
export { CvUiButton, type CvUiButtonProps } from "./CvUiButton/CvUiButton.tsx";
export { DangerButton } from "./DangerButton/DangerButton.tsx";
export { DocButton } from "./DocButton/DocButton.tsx";
export { EnableExternalRequestButton } from "./EnableExternalRequestButton/EnableExternalRequestButton.tsx";
export { HelpLink, type HelpLinkProps } from "./HelpLink/HelpLink.tsx";
export { InvisibleButton } from "./InvisibleButton/InvisibleButton.tsx";
export { InvisibleCvUiButton } from "./InvisibleCvUiButton/InvisibleCvUiButton.tsx";
export { KeyBlueButton } from "./KeyBlueButton/KeyBlueButton.tsx";
export { PathButton } from "./PathButton/PathButton.tsx";
export { RescanButton } from "./RescanButton/RescanButton.tsx";
export { RescanCancelButton } from "./RescanButton/RescanCancelButton.tsx";
export { SlateGrayButton } from "./SlateGrayButton/SlateGrayButton.tsx";
export { TextToggle } from "./TextToggle/TextToggle.tsx";
export { ToggleSwitch, type ToggleSwitchProps } from "./ToggleSwitch/ToggleSwitch.tsx";
