/*
 * Lets the user edit the type and location of the proxy as a draft and submits both with one
 * button. Choosing or typing changes only the state in useProxySettings; the caller hears of it
 * when the button is pressed, in a single call with both values. The button is drawn only while
 * the draft differs from the settings in force.
 */
import { useIntl } from "react-intl";
import { SettingsTextInput } from "#app/components/inputs/index.ts";
import { PROXYTYPE_HTTP, PROXYTYPE_PAC, PROXYTYPE_SOCKS4, PROXYTYPE_SOCKS5 } from "#app/constants/quelmont.ts";
import { Button } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Box, type Choice, ChoiceSetting, type EditedSettings, Label } from "../../helpers/index.ts";
import styles from "./ProxySettings.module.css";
import { useProxySettings } from "./useProxySettings.ts";

/**
 * Having no proxy is the value null, a choice like the others. This calls useIntl, so it has to
 * run in every render and not behind a condition.
 */
const useAvailableProxyTypes = (): Choice<string | null>[] => [
  { name: useIntl().formatMessage({ id: "settings.proxy.type.none", defaultMessage: "No Proxy" }), value: null },
  { name: "HTTP", value: PROXYTYPE_HTTP },
  { name: "PAC", value: PROXYTYPE_PAC },
  { name: "SOCKS4", value: PROXYTYPE_SOCKS4 },
  { name: "SOCKS5", value: PROXYTYPE_SOCKS5 },
];

export const ProxySettings = ({ tempSettings, onChangeTempSettings }: EditedSettings) => {
  // tempSettings gives the draft only its first values, so resetting the settings after a
  // cancelled restart leaves the typed text in place.
  const { proxyType, proxyLocation, setProxyType, setProxyLocation, isChanged } = useProxySettings(tempSettings);
  return (
    <Box className={styles.box}>
      <ChoiceSetting
        id="proxy-type-input"
        label={<T id="settings.proxy.type" m="Proxy Type" />}
        choices={useAvailableProxyTypes()}
        value={proxyType}
        onChoose={setProxyType}
      />
      <div>
        <Label id="proxy-location">
          <T id="settings.proxy.location" m="Proxy Location" />
        </Label>
        <SettingsTextInput
          newBiggerFontStyle
          id="proxyLocationInput"
          ariaLabelledBy="proxy-location"
          inputClassNames={styles.settingsTextInput}
          value={proxyLocation}
          onChange={setProxyLocation}
        />
      </div>
      {isChanged && (
        <Button
          size="sm"
          className={styles.submitButton}
          onClick={() => onChangeTempSettings({ proxyType, proxyLocation })}
        >
          <T id="settings.proxy.save" m="Save proxy settings" />
        </Button>
      )}
    </Box>
  );
};
