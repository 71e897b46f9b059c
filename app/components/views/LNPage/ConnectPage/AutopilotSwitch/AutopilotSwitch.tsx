/*
 * Draws the switch for the autopilot with its explanation, and keeps no state of its own. The
 * texts on the switch name what a click does, not the current state: when enabled, it offers to
 * disable.
 */
import { ToggleSwitch } from "#app/components/buttons/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./AutopilotSwitch.module.css";

/**
 * onChange gets no value, so the parent has to work out the opposite of autopilotEnabled itself,
 * and pass it back in for the switch to move.
 */
type Props = { autopilotEnabled: boolean; onChange: () => void };

/** Enables the autopilot, which opens channels automatically. */
export const AutopilotSwitch = ({ autopilotEnabled, onChange }: Props) => (
  <div>
    <div className={styles.wrapper}>
      <ToggleSwitch
        enabled={autopilotEnabled}
        onClick={onChange}
        tooltipClassName={styles.tooltipClassName}
        enabledText={<T id="ln.connectPage.autopilot.enabled" m="Disable automatic channel creation" />}
        notEnabledText={<T id="ln.connectPage.autopilot.not.enabled" m="Enable automatic channel creation" />}
      />
      <span>
        <T id="ln.connectPage.automaticChannelCreation" m="Automatic Channel Creation" />
      </span>
    </div>
    <div className={styles.desc}>
      <T
        id="ln.connectPage.enableAutopilotDescr"
        m="This enables the 'autopilot' feature, which tries to automatically open channels using up to 60% of the account's spendable funds."
      />
    </div>
  </div>
);
