/*
 * Edits the theme, the language and the switch for animations. Each control takes its value from
 * tempSettings and sends back an object with only the key it changes. The choices for theme and
 * animations are translated here in each render, while the list of languages comes from the
 * caller. The animation setting also holds a button for a document that explains it.
 */
import { useIntl } from "react-intl";
import { InfoDocFieldModalInvisibleButton } from "#app/components/buttons/index.ts";
import { LanguageSelectInput } from "#app/components/inputs/index.ts";
import { classNames, DEFAULT_DARK_THEME_NAME, DEFAULT_LIGHT_THEME_NAME } from "#app/du-do/index.ts";
import type { useSettings } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import { startThemeName } from "#app/style/startTheme.ts";
import { Box, ChoiceSetting, type EditedSettings, Label } from "../../helpers/index.ts";
import styles from "./UISettings.module.css";

/**
 * Calls useIntl, so it has to be called as a hook, at the top of the component. The names change
 * with the language, but the values that are stored stay the same.
 */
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
      { name: formatMessage({ id: "settings.uiAnimations.enabled", defaultMessage: "Enabled" }), value: true },
      { name: formatMessage({ id: "settings.uiAnimations.disabled", defaultMessage: "Disabled" }), value: false },
    ],
  };
};

/**
 * useSettings is imported only as a type: it types locales, and the hook itself isn't called here.
 */
type Props = EditedSettings & Pick<ReturnType<typeof useSettings>, "locales"> & { boxClassName?: string };

/**
 * The stored theme goes through startThemeName, as it does in GeneralSettingsTab, so the selected
 * choice and the theme of the page follow the same mapping. The language input hands over a whole
 * option, of which only the key is stored; without the check before it, an empty selection would
 * throw on option.key.
 */
export const UISettings = ({ tempSettings, onChangeTempSettings, locales, boxClassName }: Props) => {
  const { availableUIThemeTypes, animations } = useChoices();
  return (
    <Box className={classNames(styles.box, boxClassName)}>
      <ChoiceSetting
        id="theme-input"
        label={<T id="settings.uitheme.type" m="Tonality" />}
        choices={availableUIThemeTypes}
        value={startThemeName(tempSettings.theme)}
        onChoose={(theme) => onChangeTempSettings({ theme })}
      />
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
      <ChoiceSetting
        id="ui-animation"
        label={<T id="settings.uiAnimations.label" m="UI Animations" />}
        choices={animations}
        value={tempSettings.uiAnimations}
        onChoose={(uiAnimations) => onChangeTempSettings({ uiAnimations })}
      >
        <InfoDocFieldModalInvisibleButton
          document="UIAnimationsInfo"
          draggable
          className={styles.infoButton}
          modalClassName={styles.hasWarning}
          buttonLabel={<T id="settings.uiAnimations.whatsthis" m="What’s this?" />}
        />
      </ChoiceSetting>
    </Box>
  );
};
