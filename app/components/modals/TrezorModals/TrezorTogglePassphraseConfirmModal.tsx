/*
 * Tells the user that passphrase protection was switched on or off and that the device must be
 * plugged in again. `enablePassphraseProtection` picks the wording in the title and in the text,
 * and adds the explanation of the first passphrase when protection is on. Without a value the
 * dialog uses the "disabled" wording. The nested messages are translated separately and put into
 * the outer sentence as values.
 */
import type { Trezor } from "#app/hooks/useTrezor.ts";
import { T } from "#app/i18n/T.tsx";
import { InfoConfirmModal } from "../InfoConfirmModal/InfoConfirmModal.tsx";
import { DeviceLabel } from "./DeviceLabel.tsx";
import styles from "./TrezorModals.module.css";

/**
 * There is no `onCancelModal` here, unlike in the other prompts. Closing this notice runs
 * `togglePassphraseConfirmCallback` instead of the handler that cancels the device's current
 * operation, so a caller that spreads in a cancel handler does not change what closing does.
 */
type Props = Pick<Trezor, "deviceLabel" | "enablePassphraseProtection" | "togglePassphraseConfirmCallback">;

/** Explains how changing the passphrase protection affects the device's wallets. */
export const TrezorTogglePassphraseConfirmModal = ({
  deviceLabel,
  enablePassphraseProtection,
  togglePassphraseConfirmCallback,
}: Props) => (
  <InfoConfirmModal
    modalClassName={styles.togglePassphraseConfirmModal}
    modalTitle={
      <T
        id="trezor.togglePassphraseConfirmModal.title"
        m="{enable} Trezor Passphrase"
        values={{
          enable: enablePassphraseProtection ? (
            <T id="trezor.togglePassphraseConfirmModal.enable" m="enabled" />
          ) : (
            <T id="trezor.togglePassphraseConfirmModal.disable" m="disabled" />
          ),
        }}
      />
    }
    modalContent={
      <T
        id="trezor.togglePassphraseConfirmModal.content"
        m="Passphrase protection has been {enabled} for {label}. {ifEnabled}You must unplug and plug back in your Trezor in order for these changes to take effect on the device."
        values={{
          label: <DeviceLabel label={deviceLabel} />,
          enabled: enablePassphraseProtection ? (
            <T id="trezor.togglePassphraseConfirmModal.enabled" m="enabled" />
          ) : (
            <T id="trezor.togglePassphraseConfirmModal.disabled" m="disabled" />
          ),
          ifEnabled: enablePassphraseProtection ? (
            <T
              id="trezor.togglePassphraseConfirmModal.ifEnabled"
              m="For your first sensitive operation, the device will ask for a passphrase. This passphrase deterministically creates a new seed for your Trezor. If used with an already created wallet, subsequent actions will likely fail, as the device is now using a different account/wallet. As long as the device stays plugged in, further actions will reuse the first passed passphrase and not ask again. "
            />
          ) : (
            ""
          ),
        }}
      />
    }
    onCancelModal={togglePassphraseConfirmCallback}
  />
);
