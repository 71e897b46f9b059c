/*
 * Draws the three protection switches of the device: PIN, passphrase and passphrase entry on the
 * device. The page object supplies each value, a flag for its running command and the click
 * handler; SwitchRow turns them into a switch with a caption. Nothing is stored here, so a switch
 * changes only when the page object reports a new value.
 */
import type { ReactNode } from "react";
import { ToggleSwitch } from "#app/components/buttons/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { SectionProps } from "../../hooks/useTrezorPage.ts";
import styles from "./SecuritySection.module.css";

/** Undefined until it was read; any value but true means off. */
type Value = boolean | null | undefined;

const SwitchStatusLabel = ({ value, isLoading }: { value: Value; isLoading: boolean }) => {
  // Undefined must be caught before the choice below, which would otherwise show a setting that
  // was not read yet as off.
  if (isLoading || value === undefined) return <T id="trezorPage.security.loading" m="loading" />;
  // Null counts as off here, in contrast to undefined.
  return value ? <T id="trezorPage.security.on" m="on" /> : <T id="trezorPage.security.off" m="off" />;
};

type RowProps = {
  value: Value;
  /** The command of this switch is running. */
  isLoading: boolean;
  /**
   * Shared by all rows, unlike isLoading: it sets the switch to loading but leaves the status in
   * the caption as it is.
   */
  isBusy: boolean;
  /**
   * Names what a click would do, not the state: an enabled protection offers to disable it.
   */
  enabledText: ReactNode;
  notEnabledText: ReactNode;
  /**
   * A function, because the status sits inside a translated sentence and each language may place
   * it elsewhere.
   */
  caption: (status: ReactNode) => ReactNode;
  onClick: () => void;
};

/**
 * The switch shows loading in more cases than the caption. While the PIN command runs and the page
 * is busy, all three switches are loading, but only the PIN caption says so; the others still read
 * on or off.
 */
const SwitchRow = ({ value, isLoading, isBusy, enabledText, notEnabledText, caption, onClick }: RowProps) => (
  <div className={styles.toggleSwitchWrapper}>
    <div className={styles.switch}>
      <ToggleSwitch
        enabled={value}
        loading={isBusy || isLoading || value === undefined}
        enabledText={enabledText}
        notEnabledText={notEnabledText}
        onClick={onClick}
      />
    </div>
    <span>{caption(<SwitchStatusLabel value={value} isLoading={isLoading} />)}</span>
  </div>
);

/**
 * Each row must take its value, loading flag and handler from the same setting, since SwitchRow
 * cannot notice a mixture.
 */
export const SecuritySection = ({ page, ContainerComponent }: SectionProps) => (
  <ContainerComponent label={<T id="trezor.security.header" m="Security" />}>
    <div className={styles.rows}>
      <SwitchRow
        value={page.pinProtection}
        isLoading={page.performingTogglePinProtection}
        isBusy={page.isBusy}
        enabledText={<T id="trezorPage.security.pinProtection.enabled" m="Disable PIN Protection" />}
        notEnabledText={<T id="trezorPage.security.pinProtection.not.enabled" m="Enable PIN Protection" />}
        caption={(status) => (
          <T id="trezorPage.security.togglePinProtection" m="Toggle PIN Protection ({status})" values={{ status }} />
        )}
        onClick={page.onTogglePinProtection}
      />
      <SwitchRow
        value={page.passphraseProtection}
        isLoading={page.performingTogglePassphraseProtection}
        isBusy={page.isBusy}
        enabledText={<T id="trezorPage.security.passphraseProtection.enabled" m="Disable Passphrase Protection" />}
        notEnabledText={
          <T id="trezorPage.security.passphraseProtection.not.enabled" m="Enable Passphrase Protection" />
        }
        caption={(status) => (
          <T
            id="trezorPage.security.togglePassPhraseProtection"
            m="Toggle Passphrase Protection ({status})"
            values={{ status }}
          />
        )}
        onClick={page.onTogglePassPhraseProtection}
      />
      <SwitchRow
        value={page.passphraseOnDeviceProtection}
        isLoading={page.performingTogglePassphraseOnDeviceProtection}
        isBusy={page.isBusy}
        enabledText={
          <T
            id="trezorPage.security.passphraseOnDeviceProtection.enabled"
            m="Disable Passphrase On Device Protection"
          />
        }
        notEnabledText={
          <T
            id="trezorPage.security.passphraseOnDeviceProtection.not.enabled"
            m="Enable Passphrase On Device Protection"
          />
        }
        caption={(status) => (
          <T
            id="trezorPage.security.togglePassphraseOnDevice"
            m="Toggle Passphrase Protection On Device ({status})"
            values={{ status }}
          />
        )}
        onClick={page.onTogglePassphraseOnDevice}
      />
    </div>
  </ContainerComponent>
);
