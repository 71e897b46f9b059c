/*
 * Edits the network, the SPV mode, the advanced daemon startup and the SPV peers. It keeps no
 * state of its own: each control shows a value from tempSettings and reports a change as an object
 * with just the changed key. The flags ending in FromCli accompany the values. For the peers the
 * flag disables the input and enables the wrapper's tooltip, and the other three are handed to
 * ChoiceSetting.
 */
import { useIntl } from "react-intl";
import { SettingsTextInput } from "#app/components/inputs/index.ts";
import { MAINNET, type Network, TESTNET } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import {
  Box,
  type Choice,
  ChoiceSetting,
  type EditedSettings,
  Label,
  SettingsInputWrapper,
} from "../../helpers/index.ts";
import styles from "./NetworkSettings.module.css";

/**
 * The values of both switches are real booleans, not strings, so a chosen value can go into the
 * settings as it is.
 */
const useChoices = (): { networks: Choice<Network>[]; spv: Choice<boolean>[]; advanced: Choice<boolean>[] } => {
  // Translating the names needs the intl context, which is why the choices come from a hook and
  // not from a constant.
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

/**
 * The peers are an array in the settings but one comma-separated text in the input. Typing "a,b"
 * stores ["a", "b"], which join() shows as "a,b" again, and a comma just typed survives too, since
 * "a," is stored as ["a", ""]. A cleared input is stored as [], because split would turn the empty
 * text into [""], a list with one empty peer.
 */
export const NetworkSettings = ({ tempSettings, onChangeTempSettings }: EditedSettings) => {
  const { networkFromCli, spvModeFromCli, daemonStartAdvancedFromCli, spvConnectFromCli } = tempSettings;
  const { networks, spv, advanced } = useChoices();
  return (
    <Box className={styles.box}>
      <ChoiceSetting
        id="network-input"
        label={<T id="settings.network" m="Network" />}
        isFromCli={networkFromCli}
        choices={networks}
        value={tempSettings.network}
        onChoose={(network) => onChangeTempSettings({ network })}
      />
      <ChoiceSetting
        id="spv-input"
        label={<T id="settings.SPV" m="SPV" />}
        isFromCli={spvModeFromCli}
        choices={spv}
        value={tempSettings.spvMode}
        onChoose={(spvMode) => onChangeTempSettings({ spvMode })}
      />
      <ChoiceSetting
        id="adv-damon-startup-input"
        label={<T id="settings.advancedDaemon.label" m="Adv. Daemon Startup" />}
        isFromCli={daemonStartAdvancedFromCli}
        choices={advanced}
        value={tempSettings.daemonStartAdvanced}
        onChoose={(daemonStartAdvanced) => onChangeTempSettings({ daemonStartAdvanced })}
      />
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
