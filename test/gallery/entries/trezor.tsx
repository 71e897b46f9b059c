/*
 * Shows the Trezor page with a device in both of its containers, and once more without a device.
 * The content is the same component each time; what differs is the container passed to it and the
 * state handed to Placed.
 */
import { TrezorPageAccordion } from "#app/components/views/TrezorPage/TrezorPageAccordion/TrezorPageAccordion.tsx";
import { TrezorPageContent } from "#app/components/views/TrezorPage/TrezorPageContent.tsx";
import { TrezorPageSection } from "#app/components/views/TrezorPage/TrezorPageSection/TrezorPageSection.tsx";
import { Placed } from "#test/gallery/Placed.tsx";
import { Sample } from "#test/gallery/Sample.tsx";

export const title = "Trezor";

const device = {
  enabled: true,
  device: "A5F31C",
  deviceLabel: "Savings",
  pinProtection: true,
  passphraseProtection: false,
  passphraseOnDeviceProtection: undefined,
};

/**
 * The second state copies the first and clears only the device id. The label "Savings" and the
 * enabled flag remain, so the difference between the samples comes from that one field.
 */
export default () => (
  <>
    <Placed state={{ trezor: device }}>
      <Sample title="The device, among the settings" wide bare stacked>
        <TrezorPageContent ContainerComponent={TrezorPageSection} />
      </Sample>
      <Sample title="The same before its wallet is created" wide bare stacked>
        <TrezorPageContent ContainerComponent={TrezorPageAccordion} />
      </Sample>
    </Placed>
    <Placed state={{ trezor: { ...device, device: undefined } }}>
      <Sample title="No device" wide bare stacked>
        <TrezorPageContent ContainerComponent={TrezorPageSection} />
      </Sample>
    </Placed>
  </>
);
