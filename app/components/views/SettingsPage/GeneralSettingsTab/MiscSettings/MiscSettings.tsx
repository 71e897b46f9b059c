/*
 * Offers the displayed unit and a button for discovering address usage. The unit is edited through
 * tempSettings like other settings, but discovery is an action: the button only shows a modal,
 * whose submit handler comes from useMiscSettings. While a discovery or a rescan is running, the
 * button is disabled and marked as loading.
 */
import { KeyBlueButton } from "#app/components/buttons/index.ts";
import { DiscoverUsageModal } from "#app/components/modals/index.ts";
import type { useSettings } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Box, ChoiceSetting, type EditedSettings, Label } from "../../helpers/index.ts";
import styles from "./MiscSettings.module.css";
import { useMiscSettings } from "./useMiscSettings.ts";

type Props = EditedSettings & Pick<ReturnType<typeof useSettings>, "currencies">;

/** Settings of the open wallet. */
export const MiscSettings = ({ tempSettings, onChangeTempSettings, currencies }: Props) => {
  // gap collects whatever else useGapLimit returns and is spread into the modal, so a field added
  // there arrives without a change here.
  const { isDiscovering, isDiscoverModalVisible, showDiscoverModal, hideDiscoverModal, onDiscoverUsage, ...gap } =
    useMiscSettings();
  // A currency is stored by its name, which is also its label, so two with the same name couldn't
  // be told apart.
  return (
    <Box className={styles.box}>
      <ChoiceSetting
        id="displayed-units-input"
        label={<T id="settings.displayedUnits" m="Displayed Units" />}
        choices={currencies.map(({ name }) => ({ name, value: name }))}
        value={tempSettings.currencyDisplay}
        onChoose={(currencyDisplay) => onChangeTempSettings({ currencyDisplay })}
      />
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
