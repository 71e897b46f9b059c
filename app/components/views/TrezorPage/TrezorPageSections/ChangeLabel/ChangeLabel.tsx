/*
 * Offers two changes to the device's appearance: its label and its homescreen. The text being
 * typed is local state, while the device's own label and the commands come from the page object.
 * The Enter key and the button share one submit function.
 */
import { useState } from "react";
import { useIntl } from "react-intl";
import { KeyBlueButton } from "#app/components/buttons/index.ts";
import { TextInput } from "#app/components/inputs/index.ts";
import { ButtonIcon } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { SectionProps } from "../../hooks/useTrezorPage.ts";
import styles from "./ChangeLabel.module.css";

export const ChangeLabel = ({ page, ContainerComponent }: SectionProps) => {
  const { isBusy, deviceLabel, onChangeLabel, onChangeToTavrelHomeScreen } = page;
  const { formatMessage } = useIntl();
  // The current label is only the initial value: a later change of deviceLabel does not overwrite
  // what the user is typing. A device without a label starts with an empty field.
  const [newLabel, setNewLabel] = useState(deviceLabel ?? "");
  const submit = () => {
    // The button is disabled in these cases, but the Enter key calls submit without passing the
    // button, so the conditions are checked here too.
    if (newLabel && !isBusy) onChangeLabel(newLabel);
  };
  return (
    <ContainerComponent label={<T id="trezor.changeLabel.header" m="Label and Homescreen" />}>
      <ButtonIcon
        type="tavrelLogo"
        iconColor="var(--tavrel-logo-icon-color)"
        className={styles.changeToTavrelHomeScreen}
        loading={isBusy}
        onClick={onChangeToTavrelHomeScreen}
      >
        <T id="trezor.changeLabel.changeToTavrelHomeScreen" m="Use Tavrel Symbol on homescreen" />
      </ButtonIcon>
      <div className={styles.changeLabelWrapper}>
        <TextInput
          id="trezorLabelInput"
          className={styles.newLabelInput}
          newBiggerFontStyle
          label={<T id="trezor.changeLabel.description" m="Trezor Device Label" />}
          placeholder={formatMessage({
            id: "trezor.changeLabel.changeLabelPlaceholder",
            defaultMessage: "New Label",
          })}
          value={newLabel}
          disabled={isBusy}
          onChange={({ target }) => setNewLabel(target.value)}
          onKeyDownSubmit={submit}
        />
        <KeyBlueButton
          className={styles.newLabelButton}
          disabled={isBusy || !newLabel}
          loading={isBusy}
          onClick={submit}
        >
          <T id="trezor.changeLabel.changeButton" m="Change Label" />
        </KeyBlueButton>
      </div>
    </ContainerComponent>
  );
};
