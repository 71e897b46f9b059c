import { useIntl } from "react-intl";
import { InfoDocFieldModalInvisibleButton } from "#app/components/buttons/index.ts";
import { LanguageSelectInput, SettingsInput } from "#app/components/inputs/index.ts";
import { classNames, DEFAULT_DARK_THEME_NAME, DEFAULT_LIGHT_THEME_NAME } from "#app/du-do/index.ts";
import type { useSettings } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import { startThemeName } from "#app/index/themes.ts";
import type { EditedSettings } from "../../ConnectivitySettingsTab/ConnectivitySettings.tsx";
import { Box, Label } from "../../helpers/index.ts";
import styles from "./UISettings.module.css";

const useChoices = () => {
  const { formatMessage } = useIntl();
  return {
    availableUIThemeTypes: [
      {
        name: formatMessage({ id: "settings.uitheme.type.light", defaultMessage: "Light" }),
        value: DEFAULT_LIGHT_THEME_NAME,
      },
      {
        name: formatMessage({ id: "settings.uitheme.type.dark", defaultMessage: "Dark" }),
        value: DEFAULT_DARK_THEME_NAME,
      },
    ],
    animations: [
      { description: formatMessage({ id: "settings.uiAnimations.enabled", defaultMessage: "Enabled" }), value: true },
      {
        description: formatMessage({ id: "settings.uiAnimations.disabled", defaultMessage: "Disabled" }),
        value: false,
      },
    ],
  };
};

type Props = EditedSettings & Pick<ReturnType<typeof useSettings>, "locales"> & { boxClassName?: string };

export const UISettings = ({ tempSettings, onChangeTempSettings, locales, boxClassName }: Props) => {
  const { availableUIThemeTypes, animations } = useChoices();
  return (
    <Box className={classNames(styles.box, boxClassName)}>
      <div>
        <Label id="theme-input">
          <T id="settings.uitheme.type" m="Tonality" />
        </Label>
        <SettingsInput
          selectWithBigFont
          ariaLabelledBy="theme-input"
          valueKey="value"
          labelKey="name"
          options={availableUIThemeTypes}
          value={startThemeName(tempSettings.theme)}
          onChange={(option) => option && onChangeTempSettings({ theme: option.value })}
        />
      </div>
      <div>
        <Label id="locale-input">
          <T id="settings.locale" m="Locale" />
        </Label>
        <LanguageSelectInput
          selectWithBigFont
          ariaLabelledBy="locale-input"
          valueKey="key"
          labelKey="description"
          options={locales}
          value={tempSettings.locale}
          onChange={(option) => option && onChangeTempSettings({ locale: option.key })}
        />
      </div>
      <div>
        <Label id="ui-animation">
          <T id="settings.uiAnimations.label" m="UI Animations" />
        </Label>
        <SettingsInput
          selectWithBigFont
          ariaLabelledBy="ui-animation"
          valueKey="value"
          labelKey="description"
          options={animations}
          value={String(tempSettings.uiAnimations)}
          onChange={(option) => option && onChangeTempSettings({ uiAnimations: option.value })}
        />
        <InfoDocFieldModalInvisibleButton
          document="UIAnimationsInfo"
          draggable
          className={styles.infoButton}
          modalClassName={styles.hasWarning}
          buttonLabel={<T id="settings.uiAnimations.whatsthis" m="What’s this?" />}
        />
      </div>
    </Box>
  );
};
