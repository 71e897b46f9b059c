/*
 * Arranges the launcher, timezone, misc and UI settings in titled groups. The values and the
 * change callback come from the caller and go on to each group unchanged, so nothing is stored
 * here. The misc group is drawn only when walletReady is set, as its settings belong to an open
 * wallet; the other groups don't depend on it.
 */
import { Subtitle } from "#app/components/shared/Subtitle/index.ts";
import { classNames } from "#app/du-do/index.ts";
import type { useSettings } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import { type EditedSettings, Group, Wrapper } from "../helpers/index.ts";
import styles from "./GeneralSettings.module.css";
import { LauncherSettings } from "./LauncherSettings/LauncherSettings.tsx";
import { MiscSettings } from "./MiscSettings/MiscSettings.tsx";
import { TimezoneSettings } from "./TimezoneSettings/TimezoneSettings.tsx";
import { UISettings } from "./UISettings/UISettings.tsx";

/** For screens with another column layout. */
export type GeneralSettingsStyles = {
  /**
   * Combined with the default class of the wrapper, not used in place of it.
   */
  wrapperClassName?: string;
  /**
   * Goes to the box inside UISettings, whereas uiGroupClassName goes on the group around that box
   * and its title.
   */
  uiBoxClassName?: string;
  uiGroupClassName?: string;
  timezoneBoxClassName?: string;
};

/**
 * The last three props take their types from what useSettings returns, so they follow a change
 * made there.
 */
type Props = GeneralSettingsStyles &
  EditedSettings &
  Pick<ReturnType<typeof useSettings>, "currencies" | "locales" | "walletReady">;

export const GeneralSettings = (props: Props) => {
  const { tempSettings, onChangeTempSettings, currencies, locales, walletReady } = props;
  // Spread into each group, so that currencies, locales and the class names reach only the groups
  // that use them.
  const edited = { tempSettings, onChangeTempSettings };
  return (
    <Wrapper className={classNames(styles.wrapper, props.wrapperClassName)}>
      <Group>
        <Subtitle
          className={styles.subtitle}
          title={<T id="settings.getstartpage.group-title.launcher" m="Launcher" />}
        />
        <LauncherSettings {...edited} />
      </Group>
      <Group>
        <Subtitle
          className={styles.subtitle}
          title={<T id="settings.getstartpage.group-title.timezone" m="Timezone" />}
        />
        <TimezoneSettings {...edited} boxClassName={props.timezoneBoxClassName} />
      </Group>
      {walletReady && (
        <Group>
          <Subtitle className={styles.subtitle} title={<T id="settings.getstartpage.group-title.misc" m="Misc" />} />
          <MiscSettings {...edited} currencies={currencies} />
        </Group>
      )}
      <Group className={classNames(styles.uiGroup, props.uiGroupClassName)}>
        <Subtitle className={styles.subtitle} title={<T id="settings.getstartpage.group-title.ui" m="UI" />} />
        <UISettings {...edited} locales={locales} boxClassName={props.uiBoxClassName} />
      </Group>
    </Wrapper>
  );
};
