/*
 * Calls useTrezorPage once and hands its result to the four sections, so that they share one
 * device state and one busy flag. The caller chooses through ContainerComponent how each section
 * is framed.
 */
import { NoTrezorPage } from "#app/components/shared/NoDevicePage/NoDevicePage.tsx";
import { type SectionProps, useTrezorPage } from "./hooks/useTrezorPage.ts";
import styles from "./TrezorPageContent.module.css";
import { ChangeLabel } from "./TrezorPageSections/ChangeLabel/ChangeLabel.tsx";
import { DeviceSetupSection } from "./TrezorPageSections/DeviceSetupSection/DeviceSetupSection.tsx";
import { FirmwareUpdate } from "./TrezorPageSections/FirmwareUpdate/FirmwareUpdate.tsx";
import { SecuritySection } from "./TrezorPageSections/SecuritySection/SecuritySection.tsx";

/** All functions for managing a Trezor. Results are shown as notices. */
export const TrezorPageContent = ({ ContainerComponent }: Pick<SectionProps, "ContainerComponent">) => {
  const page = useTrezorPage();
  // Without a device there is nothing to manage, so only the page for connecting one is drawn and
  // no section is mounted.
  if (!page.device) return <NoTrezorPage onConnect={page.onConnect} />;
  const section = { page, ContainerComponent };
  return (
    <div className={styles.container}>
      <SecuritySection {...section} />
      <ChangeLabel {...section} />
      <DeviceSetupSection {...section} />
      <FirmwareUpdate {...section} />
    </div>
  );
};
