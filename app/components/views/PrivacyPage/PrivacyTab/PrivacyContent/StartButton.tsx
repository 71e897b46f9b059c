/*
 * Chooses one button from what the wallet is doing: stop the auto-buyer, stop the mixer, a
 * disabled start with an explanation, or a start that asks for the passphrase. The first match
 * wins, so the order of the checks matters.
 */
import { DangerButton, KeyBlueButton, MixerPassphraseModalSwitch } from "#app/components/buttons/index.ts";
import { Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./PrivacyContent.module.css";
import type { PrivacyContentProps } from "./PrivacyContent.tsx";

const start = <T id="privacy.start.mixer" m="Start Mixer" />;

type Props = PrivacyContentProps & { onStart: () => void };

/** Starts the mixer, or stops it. */
export const StartButton = ({ onStart, ...props }: Props) => {
  // Comes first because the mixer's flag can be set at the same time, and the auto-buyer is then
  // the one to stop.
  if (props.isAutoBuyerRunning) {
    return (
      <DangerButton onClick={props.onDisableTicketAutoBuyer}>
        <T id="privacy.stop.autobuyer" m="Stop Auto Buyer" />
      </DangerButton>
    );
  }
  if (props.accountMixerRunning) {
    return (
      <DangerButton onClick={props.stopAccountMixer}>
        <T id="privacy.stop.mixer" m="Stop Mixer" />
      </DangerButton>
    );
  }
  // The auto-buyer and the mixer were ruled out above, so something else is running, such as a
  // ticket purchase.
  if (props.getRunningIndicator) {
    return (
      <Tooltip
        contentClassName={styles.disabledTooltip}
        content={
          <T
            id="mixer.start.running"
            m="Privacy Mixer or Autobuyer running, please shut them off before purchasing a ticket."
          />
        }
      >
        <KeyBlueButton disabled>{start}</KeyBlueButton>
      </Tooltip>
    );
  }
  return (
    <MixerPassphraseModalSwitch
      buttonLabel={start}
      disabled={props.isMixerDisabled}
      modalTitle={<T id="privacy.start.mixer.confirmation" m="Start Mixer" />}
      modalDescription={
        <T
          id="privacy.mixer.modal.description"
          m={
            "Do you want to start the mixer?\n                Quelmont should not be closed while the mixer is running."
          }
        />
      }
      onSubmit={(passphrase) => {
        // The passphrase can be null or empty. Nothing is started then, and the log stays as it
        // was.
        if (!passphrase) return;
        // Opens the log without waiting for the attempt, so it is in view even if the start fails.
        onStart();
        props.onStartMixerAttempt(passphrase);
      }}
    />
  );
};
