/*
 * Shows the application's buttons, switches and help links in groups, each state set by fixed
 * props. The module keeps no state of its own, and the handlers it passes do nothing, so a variant
 * is shown by rendering the component again with other props.
 */
import {
  CloseButton,
  CopyToClipboardButton,
  CvUiButton,
  DangerButton,
  DocButton,
  HelpLink,
  InvisibleButton,
  InvisibleCvUiButton,
  KeyBlueButton,
  PathButton,
  RescanButton,
  RescanCancelButton,
  SlateGrayButton,
  TextToggle,
  ToggleSwitch,
} from "#app/components/buttons/index.ts";
import { Sample } from "#test/gallery/Sample.tsx";

/**
 * Satisfies the click handlers without starting a rescan or changing a switch.
 */
const nothing = () => undefined;

export const title = "Buttons";

/**
 * RescanButton appears twice because its request decides its look: null means that no rescan runs,
 * and an empty object is enough to stand for a running one. The cancel button gets such an object
 * too. ToggleSwitch is shown off, on, disabled and loading, and the last two need no handler.
 * Among the help links, the first acts through onClick, and the others have an href.
 */
export default () => (
  <>
    <Sample title="Actions" wide>
      <KeyBlueButton>Primary action</KeyBlueButton>
      <DangerButton>Remove wallet</DangerButton>
      <SlateGrayButton>Secondary</SlateGrayButton>
      <CloseButton>Close</CloseButton>
      <InvisibleButton>Cancel</InvisibleButton>
      <KeyBlueButton disabled>Not now</KeyBlueButton>
      <KeyBlueButton disabled loading>
        Sending
      </KeyBlueButton>
    </Sample>
    <Sample title="In dialogs and forms" wide>
      <CvUiButton>Continue</CvUiButton>
      <CvUiButton kind="secondary">Other</CvUiButton>
      <CvUiButton disabled>Not now</CvUiButton>
      <CvUiButton loading>Continue</CvUiButton>
      <InvisibleCvUiButton>Cancel</InvisibleCvUiButton>
    </Sample>
    <Sample title="For one purpose">
      <CopyToClipboardButton textToCopy="copied from the gallery" />
      <DocButton docUrl="https://docs.example" />
      <PathButton />
      <RescanButton rescanRequest={null} rescanAttempt={nothing} />
      <RescanButton rescanRequest={{}} rescanAttempt={nothing} />
      <RescanCancelButton rescanRequest={{}} rescanCancel={nothing} />
    </Sample>
    <Sample title="Switches">
      <ToggleSwitch enabledText="Turn off" notEnabledText="Turn on" onClick={nothing} />
      <ToggleSwitch enabled enabledText="Turn off" notEnabledText="Turn on" onClick={nothing} />
      <ToggleSwitch disabled disabledText="Not while a rescan runs" />
      <ToggleSwitch loading enabledText="Turn off" notEnabledText="Turn on" />
      <TextToggle leftText="Mine" rightText="All" activeButton="left" toggleAction={nothing} />
    </Sample>
    <Sample title="Help links" wide bare>
      <HelpLink icon="docs" title="Documentation" subtitle="What you need to know" expand onClick={nothing} />
      <HelpLink icon="explorer" title="Block explorer" subtitle="Look into the chain" href="https://explorer.example" />
      <HelpLink icon="forum" title="Forum" subtitle="Ask, and answer" href="https://forum.example" />
    </Sample>
  </>
);
