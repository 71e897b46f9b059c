/*
 * Shows local time and UTC as two radio buttons and reports the chosen one as a change of timezone
 * alone.
 */
import { useIntl } from "react-intl";
import { classNames, RadioButtonGroup } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Box, type EditedSettings } from "../../helpers/index.ts";
import styles from "./TimezoneSettings.module.css";

/**
 * Can be built once for the module, because the T elements are translated when they are drawn. The
 * aria-label below has to be a plain string and needs useIntl instead. With "as const" the values
 * keep the literal types "local" and "utc" instead of widening to string.
 */
const timezones = [
  {
    value: "local",
    label: <T id="settings.timezone.local" m="Local" />,
    description: <T id="settings.timezone.local.description" m="Use your local timezone" />,
  },
  {
    value: "utc",
    label: "UTC",
    description: <T id="settings.timezone.utx.description" m="Use Universal Coordinated Time" />,
  },
] as const;

type Props = EditedSettings & { boxClassName?: string };

export const TimezoneSettings = ({ tempSettings, onChangeTempSettings, boxClassName }: Props) => (
  <Box className={classNames(styles.box, boxClassName)}>
    <RadioButtonGroup
      vertical
      aria-label={useIntl().formatMessage({
        id: "settings.getstartpage.group-title.timezone",
        defaultMessage: "Timezone",
      })}
      className={styles.options}
      options={timezones}
      optionsClassName={[styles.timezoneOption1, styles.timezoneOption2]}
      value={tempSettings.timezone}
      onChange={({ value }) => onChangeTempSettings({ timezone: value })}
    />
  </Box>
);
