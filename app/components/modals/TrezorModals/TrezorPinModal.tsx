/*
 * Lets the user enter a PIN without showing its digits on the computer. The device displays a
 * shuffled layout, and the user clicks the matching places on a blank pad of nine buttons. Each
 * click appends the place's name to `places`, and the toolbar sends the whole string through
 * `onSubmitPin`.
 */
import { useState } from "react";
import { PasswordInput } from "#app/components/inputs/index.ts";
import { ButtonsToolbar, ExternalLink } from "#app/components/shared/index.ts";
import { TREZOR_HELP_SITE } from "#app/constants/endpoints.ts";
import { Button } from "#app/du-do/index.ts";
import type { Trezor } from "#app/hooks/useTrezor.ts";
import { T } from "#app/i18n/T.tsx";
import { CloseMark } from "../Modal/CloseMark.tsx";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import { DeviceLabel } from "./DeviceLabel.tsx";
import styles from "./TrezorModals.module.css";

/**
 * `onSubmitPin` receives places, not digits; the device translates them with the layout that it is
 * showing.
 */
type Props = Pick<Trezor, "deviceLabel" | "onSubmitPin"> & { onCancelModal: () => void };

/** Positions in reading order, like the keys of a numeric keypad. Only the device shows the digits. */
const PLACES = ["7", "8", "9", "4", "5", "6", "1", "2", "3"];

/**
 * The field is read-only, so the pad is the way to add a place and the clear button the way to
 * start over. Every pad button shows the same dot, and its `aria-label` names the place, not a
 * digit of the PIN.
 */
export const TrezorPinModal = ({ deviceLabel, onSubmitPin, onCancelModal }: Props) => {
  // Clicks on the first, third and ninth button give "793". It is kept in this component's state,
  // so it is gone once the dialog unmounts.
  const [places, setPlaces] = useState("");
  return (
    <Modal className={styles.pinModal} onCancelModal={onCancelModal}>
      <CloseMark onClick={onCancelModal} />
      <ModalTitle className={styles.title}>
        <T id="trezor.pinModal.title" m="Enter PIN" />
      </ModalTitle>
      <p id="trezorPinDescription">
        <T
          id="trezor.pinModal.description"
          m="Click button sequence that corresponds to your PIN layout displayed on your Trezor {label}. Not sure how PIN works? {link}"
          values={{
            label: <DeviceLabel label={deviceLabel} />,
            link: (
              <ExternalLink href={`${TREZOR_HELP_SITE}/User_manual:Entering_PIN`}>
                <T id="trezor.pinModal.learnMore" m="Learn More" />
              </ExternalLink>
            ),
          }}
        />
      </p>
      <div className={styles.passwordField}>
        <PasswordInput
          className={styles.passwordFieldInput}
          ariaLabelledBy="trezorPinDescription"
          hideToggleButton
          readOnly
          value={places}
        >
          <Button
            kind="secondary"
            size="sm"
            aria-label="Clear PIN"
            className={styles.clearPinButton}
            onClick={() => setPlaces("")}
          />
        </PasswordInput>
      </div>
      <div className={styles.pinPadContainer}>
        <div className={styles.pinPad}>
          {PLACES.map((place) => (
            <Button
              key={place}
              className={styles.pinPadButton}
              aria-label={place}
              onClick={() => setPlaces(places + place)}
            >
              •
            </Button>
          ))}
        </div>
      </div>
      <ButtonsToolbar className={styles.buttons} onSubmit={() => onSubmitPin(places)} onCancelModal={onCancelModal} />
    </Modal>
  );
};
