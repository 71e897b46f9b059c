import { Documentation } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { SectionProps } from "../../hooks/useTrezorPage.ts";
import { DeviceSetupRow } from "./DeviceSetupRow/DeviceSetupRow.tsx";
import styles from "./DeviceSetupSection.module.css";

/** The device asks its owner for a confirmation before each of these actions. */
export const DeviceSetupSection = ({ page, ContainerComponent }: SectionProps) => (
  <ContainerComponent label={<T id="trezor.deviceSetup.header" m="Device Setup and Recovery" />}>
    <Documentation name="TrezorDeviceSetup" />
    <div className={styles.deviceSetupRows}>
      <DeviceSetupRow
        documentName="TrezorWipeDevice"
        title={<T id="trezor.deviceSetup.wipeDevice" m="Wipe Device" />}
        buttonLabel={<T id="trezorPage.wipeDeviceBtn" m="Wipe Device" />}
        isBusy={page.isBusy}
        onClick={page.onWipeDevice}
      />
      <DeviceSetupRow
        documentName="TrezorRecoverDevice"
        title={<T id="trezor.deviceSetup.recoverDevice" m="Recover Device (from Trezor Backup)" />}
        buttonLabel={<T id="trezorPage.recoverDeviceBtn" m="Recover Device" />}
        isBusy={page.isBusy}
        onClick={page.onRecoverDevice}
      />
      <DeviceSetupRow
        documentName="TrezorInitDevice"
        title={<T id="trezor.deviceSetup.initDevice" m="Initalize Device (Create New Wallet)" />}
        buttonLabel={<T id="trezorPage.initDeviceBtn" m="Initialize Device" />}
        isBusy={page.isBusy}
        onClick={page.onInitDevice}
      />
      <DeviceSetupRow
        documentName="TrezorBackupDevice"
        title={<T id="trezor.deviceSetup.backupDevice" m="Backup Device" />}
        buttonLabel={<T id="trezorPage.backupDeviceBtn" m="Backup Device" />}
        isBusy={page.isBusy}
        onClick={page.onBackupDevice}
      />
    </div>
  </ContainerComponent>
);
