import { KeyBlueButton } from "#app/components/buttons/index.ts";
import { SettingsInput } from "#app/components/inputs/index.ts";
import { DiscoverUsageModal } from "#app/components/modals/index.ts";
import type { useSettings } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { EditedSettings } from "../../ConnectivitySettingsTab/ConnectivitySettings.tsx";
import { Box, Label } from "../../helpers/index.ts";
import styles from "./MiscSettings.module.css";
import { useMiscSettings } from "./useMiscSettings.ts";

type Props = EditedSettings & Pick<ReturnType<typeof useSettings>, "currencies">;

/** What belongs to the open wallet. */
export const MiscSettings = ({ tempSettings, onChangeTempSettings, currencies }: Props) => {
  const { isDiscovering, isDiscoverModalVisible, showDiscoverModal, hideDiscoverModal, onDiscoverUsage, ...gap } =
    useMiscSettings();
  return (
    <Box className={styles.box}>
      <div>
        <Label id="displayed-units-input">
          <T id="settings.displayedUnits" m="Displayed Units" />
        </Label>
        <SettingsInput
          selectWithBigFont
          ariaLabelledBy="displayed-units-input"
          valueKey="name"
          labelKey="name"
          options={currencies}
          value={tempSettings.currencyDisplay}
          onChange={(option) => option && onChangeTempSettings({ currencyDisplay: option.name })}
        />
      </div>
      <div>
        <Label id="address-usage">
          <T id="settings.addressUsage" m="Address Usage" />
        </Label>
        <KeyBlueButton
          className={styles.discoverUsageButton}
          loading={isDiscovering}
          disabled={isDiscovering}
          onClick={showDiscoverModal}
        >
          <T id="settings.DiscoverAddressBtn" m="Discover Address Usage" />
        </KeyBlueButton>
        <DiscoverUsageModal
          show={isDiscoverModalVisible}
          onSubmit={onDiscoverUsage}
          onCancelModal={hideDiscoverModal}
          {...gap}
        />
      </div>
    </Box>
  );
};
