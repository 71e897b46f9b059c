/*
 * Asks for the passphrase of an existing wallet on the device and passes it to
 * `onSubmitPassPhrase`. `passphraseNotRequired` lets the user submit without typing one, because a
 * wallet may have none. In that case a null from the modal becomes undefined before it is handed
 * on.
 */
import type { Trezor } from "#app/hooks/useTrezor.ts";
import { T } from "#app/i18n/T.tsx";
import { PassphraseModal } from "../PassphraseModal/PassphraseModal.tsx";
import { DeviceLabel } from "./DeviceLabel.tsx";
import styles from "./TrezorModals.module.css";

type Props = Pick<Trezor, "deviceLabel" | "onSubmitPassPhrase"> & { onCancelModal: () => void };

export const TrezorPassphraseModal = ({ deviceLabel, onSubmitPassPhrase, onCancelModal }: Props) => (
  <PassphraseModal
    modalClassName={styles.passphraseModal}
    modalTitle={<T id="trezor.passphraseModal.title" m="Enter Trezor Passphrase" />}
    modalDescription={
      <T
        id="trezor.passphraseModal.description"
        m="Type the secret passphrase for the wallet stored in trezor {label}"
        values={{ label: <DeviceLabel label={deviceLabel} /> }}
      />
    }
    passphraseNotRequired
    onSubmit={(passphrase) => onSubmitPassPhrase(passphrase ?? undefined)}
    onCancelModal={onCancelModal}
  />
);
