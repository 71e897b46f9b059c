/*
 * Pairs an icon button with the mixer settings dialog. It has no label: the image comes from the
 * class, and the name from the translated aria label. `ModalButton` passes both on to the dialog
 * as well.
 */
import { useIntl } from "react-intl";
import { MixerSettingsModal } from "#app/components/modals/MixerSettingsModal/MixerSettingsModal.tsx";
import { classNames } from "#app/du-do/index.ts";
import { InvisibleButton } from "../InvisibleButton/InvisibleButton.tsx";
import { ModalButton } from "../ModalButton/ModalButton.tsx";
import styles from "./MixerSettingsIconButton.module.css";

export const MixerSettingsIconButton = ({ className }: { className?: string }) => {
  const { formatMessage } = useIntl();
  return (
    <ModalButton
      buttonComponent={InvisibleButton}
      modalComponent={MixerSettingsModal}
      ariaLabel={formatMessage({ id: "mixerSetting.header", defaultMessage: "Mixer Settings" })}
      className={classNames(styles.button, className)}
    />
  );
};
