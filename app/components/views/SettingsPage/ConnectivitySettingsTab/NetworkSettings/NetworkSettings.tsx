import { useIntl } from "react-intl";
import { SettingsInput, SettingsTextInput } from "#app/components/inputs/index.ts";
import { MAINNET, type Network, TESTNET } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import { Box, Label } from "../../helpers/index.ts";
import type { EditedSettings } from "../ConnectivitySettings.tsx";
import { SettingsInputWrapper } from "../SettingsInputWrapper/SettingsInputWrapper.tsx";
import styles from "./NetworkSettings.module.css";

type Choice<Value> = { name: string; value: Value };

const useChoices = (): { networks: Choice<Network>[]; spv: Choice<boolean>[]; advanced: Choice<boolean>[] } => {
  const { formatMessage } = useIntl();
  return {
    networks: [
      { name: formatMessage({ id: "settings.network.mainnet", defaultMessage: "Mainnet" }), value: MAINNET },
      { name: formatMessage({ id: "settings.network.testnet", defaultMessage: "Testnet" }), value: TESTNET },
    ],
    spv: [
      { name: formatMessage({ id: "settings.spv.true", defaultMessage: "Enabled" }), value: true },
      { name: formatMessage({ id: "settings.spv.false", defaultMessage: "Disabled" }), value: false },
    ],
    advanced: [
      { name: formatMessage({ id: "settings.advancedDaemon.true", defaultMessage: "Enabled" }), value: true },
      { name: formatMessage({ id: "settings.advancedDaemon.false", defaultMessage: "Disabled" }), value: false },
    ],
  };
};

const select = { valueKey: "value", labelKey: "name", selectWithBigFont: true } as const;

export const NetworkSettings = ({ tempSettings, onChangeTempSettings }: EditedSettings) => {
  const { networkFromCli, spvModeFromCli, daemonStartAdvancedFromCli, spvConnectFromCli } = tempSettings;
  const { networks, spv, advanced } = useChoices();
  return (
    <Box className={styles.box}>
      <div>
        <Label id="network-input">
          <T id="settings.network" m="Network" />
        </Label>
        <SettingsInputWrapper isTooltipEnabled={networkFromCli}>
          <SettingsInput
            {...select}
            ariaLabelledBy="network-input"
            disabled={networkFromCli}
            options={networks}
            value={tempSettings.network}
            onChange={(option) => option && onChangeTempSettings({ network: option.value })}
          />
        </SettingsInputWrapper>
      </div>
      <div>
        <Label id="spv-input">
          <T id="settings.SPV" m="SPV" />
        </Label>
        <SettingsInputWrapper isTooltipEnabled={spvModeFromCli}>
          <SettingsInput
            {...select}
            ariaLabelledBy="spv-input"
            disabled={spvModeFromCli}
            options={spv}
            value={String(tempSettings.spvMode)}
            onChange={(option) => option && onChangeTempSettings({ spvMode: option.value })}
          />
        </SettingsInputWrapper>
      </div>
      <div>
        <Label id="adv-damon-startup-input">
          <T id="settings.advancedDaemon.label" m="Adv. Daemon Startup" />
        </Label>
        <SettingsInputWrapper isTooltipEnabled={daemonStartAdvancedFromCli}>
          <SettingsInput
            {...select}
            ariaLabelledBy="adv-damon-startup-input"
            disabled={daemonStartAdvancedFromCli}
            options={advanced}
            value={String(tempSettings.daemonStartAdvanced)}
            onChange={(option) => option && onChangeTempSettings({ daemonStartAdvanced: option.value })}
          />
        </SettingsInputWrapper>
      </div>
      <div>
        <Label id="spv-connect-input">
          <T id="settings.SPVConnect" m="SPV Connect" />
        </Label>
        <SettingsInputWrapper isTooltipEnabled={spvConnectFromCli}>
          <SettingsTextInput
            newBiggerFontStyle
            id="spvConnectInput"
            ariaLabelledBy="spv-connect-input"
            disabled={spvConnectFromCli}
            inputClassNames={styles.settingsTextInput}
            value={tempSettings.spvConnect.join()}
            onChange={(peers) => onChangeTempSettings({ spvConnect: peers ? peers.split(",") : [] })}
          />
        </SettingsInputWrapper>
      </div>
    </Box>
  );
};
