/*
 * Lets the user choose a firmware file and passes its path to the page object, which performs the
 * update. Nothing is read from the file here; only the path is held, as local state, until the
 * button is clicked.
 */
import { useState } from "react";
import { useIntl } from "react-intl";
import { KeyBlueButton } from "#app/components/buttons/index.ts";
import { PathBrowseInput } from "#app/components/inputs/index.ts";
import { Documentation } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { SectionProps } from "../../hooks/useTrezorPage.ts";
import styles from "./FirmwareUpdate.module.css";

/** The device only accepts it in bootloader mode. */
export const FirmwareUpdate = ({ page, ContainerComponent }: SectionProps) => {
  const { formatMessage } = useIntl();
  // The input reports the path itself and not an event, so the setter can be its change handler
  // directly.
  const [path, setPath] = useState("");
  // Either flag blocks both the input and the button, so the path cannot change and no second
  // update can start from here while one is running.
  const isBusy = page.isBusy || page.isPerformingUpdate;
  return (
    <ContainerComponent label={<T id="trezor.firmwareUpdate.header" m="Firmware Update" />}>
      <Documentation name="TrezorFirmwareUpdateWarning" className={styles.documentation} />
      <div className={styles.updateFirmware}>
        <PathBrowseInput
          id="trezorFirmwareInput"
          className={styles.pathBrowseInput}
          newBiggerFontStyle
          type="file"
          label={<T id="trezorPage.updateFirmwarePah" m="Path to firmware file" />}
          placeholder={formatMessage({ id: "trezorPage.pathInputPlaceholder", defaultMessage: "Select a path..." })}
          value={path}
          disabled={isBusy}
          onChange={setPath}
        />
        <KeyBlueButton
          className={styles.updateFirmwareButton}
          disabled={isBusy}
          loading={isBusy}
          onClick={() => page.onUpdateFirmware(path)}
        >
          <T id="trezorPage.updateFirmwareBtn" m="Update Firmware" />
        </KeyBlueButton>
      </div>
    </ContainerComponent>
  );
};
